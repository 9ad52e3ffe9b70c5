/*
 * Gives typed access to the `Keyboard` plugin: each method asks the inherited `ex` for a member by
 * its name, then reads it or calls it.
 */
import { Injectable } from '@angular/core';
import { PluginManager } from 'core/utils/plugin/PluginManager';

interface Keyboard {
  isVisible: boolean;
  hideFormAccessoryBar(hidden: boolean): void;
  setResizeMode(mode: string): void;
}

@Injectable({ providedIn: 'root' })
export class KeyboardPlugin extends PluginManager<Keyboard> {
  constructor() {
    super({ PLUGIN_PATH: 'Keyboard', PLUGIN_NAME: 'KeyboardPlugin' });
  }

  isOpen(): boolean {
    // Compared with `true`, so that anything else that `ex` yields counts as closed.
    return this.ex('isVisible') === true;
  }

  /** The bar that iOS shows above the keyboard for form fields. */
  hideFormAccessoryBar(hidden: boolean): void {
    this.ex('hideFormAccessoryBar')(hidden);
  }

  setResizeMode(mode: string): void {
    this.ex('setResizeMode')(mode);
  }
}
