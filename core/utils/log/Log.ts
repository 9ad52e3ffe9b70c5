import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import { BulkLog } from 'core/utils/log/BulkLog';
import { Compressor } from 'core/utils/log/Compressor';
import { LogWriter } from 'core/utils/log/LogWriter';
import { exportLine } from 'core/utils/log/exportLine';
import { optionalService, service } from 'core/utils/service';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { FEEDBACK } from 'core/utils/tokens/FEEDBACK';
import type { Logger } from 'core/utils/tokens/LOG';
import { LOG_EXPORT } from 'core/utils/tokens/LOG_EXPORT';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';

type Level = 'debug' | 'info' | 'warn' | 'error';

const REPORTED_ENTRIES = 50;

/**
 * Where everything is logged. `warn`, `error` and the operations of `file` are kept on the phone; the console shows
 * `debug`, `info`, `warn` and `error`, and only when the configuration asks for it.
 *
 * Nearly every service logs, also those that the log stands on. So it looks them up when it needs them, and goes
 * without those that do not exist yet. What it returns can be awaited and need not be: a failure that nobody waits for
 * is dropped, or the log would log its own failures.
 */
@Injectable({ providedIn: 'root' })
export class Log implements Logger {
  private readonly config = inject(Config);
  private readonly writer = inject(LogWriter);
  private readonly bulk = inject(BulkLog);
  private readonly reported = new WeakSet<object>();

  /** Kept on the phone without a prefix. */
  readonly file = {
    quiet: (text: unknown, data?: unknown): PromiseLike<string> => optional(this.writer.write('', text, data)),
    uncompressed: (text: string, data?: unknown): PromiseLike<void> =>
      optional(this.writer.writeUncompressed(text, data)),
    debug: (text: unknown, data?: unknown): PromiseLike<string> => {
      this.print('debug', text, data);
      return this.file.quiet(text, data);
    },
    info: (text: unknown, data?: unknown): PromiseLike<string> => {
      this.print('info', text, data);
      return this.file.quiet(text, data);
    },
    /** For what happens all the time: many items of one marker share an entry. */
    bulk: (marker: string, text: unknown, withMilliseconds?: boolean): void =>
      this.bulk.add(marker, text, withMilliseconds),
  };

  debug(text: unknown, data?: unknown): void {
    this.print('debug', text, data);
  }

  info(text: unknown, data?: unknown): void {
    this.print('info', text, data);
  }

  /** Resolves with the entry's timestamp. */
  warn(text: unknown, data?: unknown): PromiseLike<string> {
    this.print('warn', text, data);
    return optional(this.writer.write('[W] ', text, data));
  }

  /** Also sends an error report with the newest entries. Resolves once the report is under way; never fails. */
  error(text: unknown, data?: unknown): PromiseLike<void> {
    this.print('error', text, data);
    return this.report(text, data);
  }

  /** Lines as in the export, newest first. */
  async getLastLogEntries(count = 10, beforeDate = _.isoDate()): Promise<string[]> {
    const newest = new QueryFilter({ where: { date: { $lte: beforeDate } }, orderBy: { date: true }, limit: count });
    return (await service(LOG_STORE).getAll(newest)).map(exportLine);
  }

  /** Zips the whole log; resolves with the archive's native URL. */
  zipLog(canceller?: PromiseLike<unknown>): Promise<string> {
    return service(LOG_EXPORT).zipLog(canceller);
  }

  /** Like `zipLog`, with a wait display and a way to stop. */
  zipLogAnimated(): Promise<string | undefined> {
    return service(LOG_EXPORT).zipLogAnimated();
  }

  private async report(text: unknown, data: unknown): Promise<void> {
    let report: string;
    try {
      const timestamp = await this.writer.write('[E] ', text, data);
      report = (await this.getLastLogEntries(REPORTED_ENTRIES, timestamp)).join('\n');
    } catch (failure) {
      const compressor = service(Compressor);
      report = `${String(text)}\n${compressor.compress(data)}\n\n${compressor.compress(failure)}`;
    }
    if (this.isKnown(data) || this.isKnown(text)) return;
    try {
      await optionalService(FEEDBACK)?.sendStack(report);
    } catch {
      // Uncaught it would come back here as the next error, for ever.
    }
  }

  /** Several places on its way log the same error, and only a few reports may be sent. */
  private isKnown(error: unknown): boolean {
    if (typeof error !== 'object' || error === null) return false;
    const isKnown = this.reported.has(error);
    this.reported.add(error);
    return isKnown;
  }

  private print(level: Level, text: unknown, data: unknown): void {
    if (!this.config.stage.dev.enable.consoleLog) return;
    if (data === undefined) console[level](text);
    else console[level](text, data);
  }
}

function optional<T>(promise: Promise<T>): Promise<T> {
  promise.catch(() => undefined);
  return promise;
}
