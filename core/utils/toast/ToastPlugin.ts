/*
 * Hands a toast to the phone's plugin, which the constructor names by its path. `show` waits for
 * `ask`, drops its answer and lets a failure through, so the caller has to catch it, as
 * `ToastService` does.
 */
import { Injectable } from '@angular/core';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { ToastPosition } from 'core/utils/toast/ToastPosition';
import { ToastStyling } from 'core/utils/toast/ToastStyle';

export interface PhoneToast {
  message: string;
  duration: 'short' | 'long';
  position: ToastPosition;
  addPixelsY?: number;
  styling?: ToastStyling;
}

interface PhoneToasts {
  showWithOptions(toast: PhoneToast, success: Success<unknown>, failure: Failure): void;
}

@Injectable({ providedIn: 'root' })
export class ToastPlugin extends PluginManager<PhoneToasts> {
  constructor() {
    super({ PLUGIN_PATH: 'plugins.toast', PLUGIN_NAME: 'ToastPlugin' });
  }

  async show(toast: PhoneToast): Promise<void> {
    await this.ask('showWithOptions', toast);
  }
}
