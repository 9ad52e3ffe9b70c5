/*
 * Subscribes to the phone's call states and passes them on in lower case, so that they compare
 * equal to the values in `STATE`. The subscription goes through `ex` because its callback may fire
 * many times, whereas a promise settles once.
 */
import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import { PhoneCallState } from 'core/utils/phone/PhoneCallState';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';

interface CallWatcher {
  watchState(report: Success<{ state?: unknown } | undefined>, err: Failure): void;
}

@Injectable({ providedIn: 'root' })
export class PhoneCallStatePlugin extends PluginManager<CallWatcher> {
  readonly STATE = PhoneCallState;
  private readonly log = inject(Log);

  constructor() {
    super({ PLUGIN_PATH: 'plugins.phoneCallState', PLUGIN_NAME: 'PhoneCallStatePlugin' });
  }

  /** Reports each change of the call's state, one of `STATE`. */
  watch(report: (state: string) => void): void {
    this.ex('watchState')(
      (answer) => {
        // An answer without a string in `state` is dropped; `RINGING` arrives as `ringing`.
        if (typeof answer?.state === 'string') report(answer.state.toLowerCase());
      },
      (error) => void this.log.file.quiet('PhoneCallStatePlugin failed', error),
    );
  }
}
