import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { IsNilException, NotLoaded } from 'core/utils/errors/$error';
import { Compressor } from 'core/utils/log/Compressor';
import { LogEntry } from 'core/utils/log/LogEntry';
import { optionalService, service } from 'core/utils/service';
import { CoolDownService } from 'core/utils/time/CoolDownService';
import { LOG_STORE } from 'core/utils/tokens/LOG_STORE';

const COOL_DOWN = { name: 'log', pauseMs: 60_000, entries: 50, windowMs: 5000 };
const LONGEST_TEXT = 300;
const LONGEST_DATA = 5000;

/** Too much was logged lately. */
export class LogPaused extends Error {}

/** Makes entries of what is logged and puts them into the log's store. */
@Injectable({ providedIn: 'root' })
export class LogWriter {
  private readonly coolDown = inject(CoolDownService);
  private waiting: LogEntry[] = [];
  /** Writes what waits, as soon as the lines before it are stored. */
  private nextWrite?: Promise<void>;
  private lastWrite: Promise<unknown> = Promise.resolve();

  constructor() {
    const { name, pauseMs, entries, windowMs } = COOL_DOWN;
    this.coolDown.addCoolDownConfig(name, pauseMs, entries, windowMs);
  }

  /** Resolves with the entry's timestamp. */
  async write(prefix: '' | '[W] ' | '[E] ', text: unknown, data?: unknown): Promise<string> {
    this.admit(text);
    if (typeof text !== 'string') [text, data] = ['Stack', text];
    const compressor = service(Compressor);
    const textPart = _.trimString(compressor.compress(text), LONGEST_TEXT);
    const dataPart =
      data === undefined ? '' : `: ${_.trimString(compressor.compress(data, LONGEST_DATA), LONGEST_DATA)}`;
    return this.store(prefix + textPart + dataPart);
  }

  async writeUncompressed(text: string, data?: unknown): Promise<void> {
    this.admit(text);
    await this.store(data === undefined ? text : `${text}: ${JSON.stringify(data)}`);
  }

  /** Past the cool-down and as it is. */
  async store(log: string): Promise<string> {
    const entry = new LogEntry({ log });
    this.waiting.push(entry);
    await (this.nextWrite ??= this.writeWaiting());
    return entry.timestamp;
  }

  /** All in one statement: the phone's database has more urgent things to keep than one line of the log after another. */
  private async writeWaiting(): Promise<void> {
    // Also when nothing is being written: whoever logs may just be under construction, and the store may need it.
    await this.lastWrite;
    const entries = this.waiting;
    this.waiting = [];
    this.nextWrite = undefined;
    const store = optionalService(LOG_STORE);
    if (!store) throw new NotLoaded('No log store yet');
    const write = store.addBatch(entries);
    this.lastWrite = write.catch(() => undefined); // those whose lines these are learn of it
    await write;
  }

  private admit(text: unknown): void {
    if (this.coolDown.isCooling(COOL_DOWN.name)) throw new LogPaused('Cooldown active');
    if (text === undefined || text === null) throw new IsNilException();
  }
}
