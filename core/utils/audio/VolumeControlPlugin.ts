import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { Log } from 'core/utils/log/Log';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { Failure, Success } from 'core/utils/plugin/callbacks';

interface VolumeControl {
  /** Answers a fraction as text: "0.35". */
  getVolume(success: Success<string>, failure: Failure): void;
  /** In percent; yet 1 and less is taken as a fraction. */
  setVolume(percent: number, success: Success, failure: Failure): void;
}

/** Phones know only some steps; a smaller difference is none. */
const TOLERANCE = 5;
/** An alarm waits for it. */
const LONGEST_ANSWER_MS = 3000;

/** The volume of the phone in percent (Android). */
@Injectable({ providedIn: 'root' })
export class VolumeControlPlugin extends PluginManager<VolumeControl> {
  private readonly config = inject(Config);
  private readonly log = inject(Log);

  constructor() {
    super({
      PLUGIN_PATH: 'cordova.plugins.VolumeControl',
      PLUGIN_NAME: 'VolumeControlPlugin',
      androidOnly: true,
      limitsMs: { getVolume: LONGEST_ANSWER_MS, setVolume: LONGEST_ANSWER_MS },
    });
  }

  async getVolume(): Promise<number> {
    try {
      return Math.round(Number.parseFloat(await this.ask('getVolume')) * 100);
    } catch (error) {
      if (this.isInstalled()) this.log.warn('VolumeControl: Cannot get volume', error);
      throw error;
    }
  }

  async setVolume(percent: number): Promise<void> {
    if (this.config.stage.dev.disable.volumeControl) return;
    const current = await this.getVolume().catch(() => undefined); // then it is set in any case
    if (current !== undefined && Math.abs(percent - current) <= TOLERANCE) {
      this.log.debug(`VolumeControl: Volume already at ${percent}% (${current}%)`);
      return;
    }
    try {
      await this.ask('setVolume', percent === 1 ? 2 : percent);
      this.log.file.info(`VolumeControl: Setting volume from ${current}% to ${percent}%`);
    } catch (error) {
      this.log.warn('VolumeControl: Cannot set volume', error);
      throw error;
    }
  }
}
