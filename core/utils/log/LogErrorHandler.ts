import { ErrorHandler, Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import { LogPaused } from 'core/utils/log/LogWriter';

/** Uncaught exceptions go to the log and, as a report, to the server. */
@Injectable()
export class LogErrorHandler implements ErrorHandler {
  private readonly log = inject(Log);

  handleError(exception: unknown): void {
    // A line that was not written is no fault of whoever has logged it.
    if (exception instanceof LogPaused) return;
    if (exception !== null && exception !== undefined) this.log.error('Uncaught exception', exception);
  }
}
