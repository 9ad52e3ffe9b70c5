import { Injectable } from '@angular/core';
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
  showWithOptions(toast: PhoneToast, success: (event: unknown) => void, failure: (error: unknown) => void): void;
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
