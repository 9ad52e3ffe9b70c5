/*
 * Writes each request to the log and then passes it to the phone's power facility, whose answer
 * settles the promise handed back. The wake lock is taken with `dim` and given up with `release`.
 */
import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';

interface PowerManagement {
  dim(ok: Success, err: Failure): void;
  release(ok: Success, err: Failure): void;
}

/** Keeps the phone working while its screen may go dim. */
@Injectable({ providedIn: 'root' })
export class PowerManager extends PluginManager<PowerManagement> {
  private readonly log = inject(Log);

  constructor() {
    super({ PLUGIN_PATH: 'powerManagement', PLUGIN_NAME: 'PowerManagement' });
  }

  acquirePartialWakeLock(): Promise<void> {
    // Logged before the phone is asked: the entry proves the request, not its success.
    this.log.file.info(`${this.PLUGIN_NAME} - partialWakeLock`);
    return this.ask('dim');
  }

  releaseWakeLock(): Promise<void> {
    this.log.file.info(`${this.PLUGIN_NAME} - releaseWakeLock`);
    return this.ask('release');
  }
}
