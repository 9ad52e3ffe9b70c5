/*
 * Calls a facility that is itself a function, so it goes through `plugin` directly instead of
 * naming a member.
 */
import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import { PluginManager } from 'core/utils/plugin/PluginManager';

/** Moves the app to the foreground (Android). */
@Injectable({ providedIn: 'root' })
export class BringToFrontPlugin extends PluginManager<() => void> {
  private readonly log = inject(Log);

  constructor() {
    super({ PLUGIN_PATH: 'plugins.bringtofront', androidOnly: true });
  }

  bringToFront(): void {
    // Without the facility nothing is logged either.
    if (!this.plugin) return;
    this.log.file.quiet('Moving to foreground');
    this.plugin();
  }
}
