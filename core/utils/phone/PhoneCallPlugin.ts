/*
 * Hands a number to the phone's call facility. It uses `askBy` because this facility takes its
 * callbacks before the other arguments.
 */
import { Injectable } from '@angular/core';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';

interface CallNumber {
  callNumber(ok: Success, err: Failure, number: string, bypassAppChooser: boolean): void;
}

@Injectable({ providedIn: 'root' })
export class PhoneCallPlugin extends PluginManager<CallNumber> {
  constructor() {
    // With `NO_LIMIT` a late answer is not taken for a failure.
    super({ PLUGIN_PATH: 'plugins.CallNumber', PLUGIN_NAME: 'PhoneCallPlugin', limitsMs: { callNumber: NO_LIMIT } });
  }

  /** Calls at once, without asking which app should make the call. */
  callNumber(number: string): Promise<void> {
    return this.askBy('callNumber', (member, ok, err) => member(ok, err, number, true), true);
  }
}
