import { ErrorHandler, Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';

/** Uncaught exceptions go to the log and, as a report, to the server. */
@Injectable()
export class LogErrorHandler implements ErrorHandler {
  private readonly log = inject(Log);

  handleError(exception: unknown): void {
    if (exception !== null && exception !== undefined) this.log.error('Uncaught exception', exception);
  }
}
