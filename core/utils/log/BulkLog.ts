import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { LogWriter } from 'core/utils/log/LogWriter';

const FULL_BUFFER = 1000;

/** Gathers what happens all the time, such as polls and positions, into one entry per thousand characters. */
@Injectable({ providedIn: 'root' })
export class BulkLog {
  private readonly writer = inject(LogWriter);
  private readonly buffers = new Map<string, string>();

  add(marker: string, text: unknown, withMilliseconds = false): void {
    if (typeof text !== 'string') return;
    const time = _.formatMoment(Date.now(), withMilliseconds ? 'HH:mm:ss.SSS' : 'HH:mm:ss');
    const buffer = `${this.buffers.get(marker) ?? ''}${time}=${text}|`;
    this.buffers.set(marker, buffer);
    // Nobody waits for a full buffer; if it cannot be stored, there is no place to tell it.
    if (buffer.length > FULL_BUFFER) this.flush(false).catch(() => undefined);
  }

  /** Writes the full buffers, or all of them, one after the other. */
  async flush(all: boolean): Promise<void> {
    const due = [...this.buffers].filter(([, buffer]) => all || buffer.length > FULL_BUFFER);
    for (const [marker] of due) this.buffers.delete(marker);
    for (const [marker, buffer] of due) await this.writer.store(`${marker}: ${buffer.slice(0, -1)}`);
  }
}
