import { Injectable, inject } from '@angular/core';
import { AlarmVolume } from 'core/utils/audio/AlarmVolume';
import { AudioAdapter, Media } from 'core/utils/audio/AudioAdapter';
import { HTML5Audio } from 'core/utils/audio/HTML5Audio';
import { MediaPlugin } from 'core/utils/audio/MediaPlugin';
import { Sound } from 'core/utils/audio/Sound';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';

export interface LoopOptions {
  /** Milliseconds; by default the sound's own, else a second. */
  interval?: number;
  /** Percent, default 100. */
  maxVolume?: number;
  increaseVolumeStepByStep?: boolean;
  keepAtMax?: boolean;
  /** Leaves a loop that runs already alone. */
  doNotOverride?: boolean;
}

interface Loop {
  name: string;
  media?: Media;
  timer?: ReturnType<typeof setInterval>;
}

const LOOP_INTERVAL_MS = 1000;

/** The sounds of the app, and the loops that sound an alarm until somebody stops them. At most one loop runs. */
@Injectable({ providedIn: 'root' })
export class AudioService {
  readonly SOUNDS = {
    BEEP: new Sound({ name: 'beep' }),
    BEEP2: new Sound({ name: 'beep2' }),
    NOTIFICATION: new Sound({ name: 'notification' }),
    NOTIFICATION2: new Sound({ name: 'notification2', loopIntervalInMs: 1500 }),
    NOTIFICATION3: new Sound({ name: 'notification3' }),
    ALARM: new Sound({ name: 'alarm', loopIntervalInMs: 3000 }),
    CONNECTION_LOST: new Sound({ name: 'connection_lost', loopIntervalInMs: 1000 }),
    CLICK: new Sound({ name: 'click' }),
    DE_CLICK: new Sound({ name: 'declick' }),
  };
  private readonly config = inject(Config);
  private readonly log = inject(Log);
  private readonly volume = inject(AlarmVolume);
  private readonly adapter = this.chooseAdapter(inject(MediaPlugin), inject(HTML5Audio), inject(Platform));
  private current?: Loop;

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => this.stop());
  }

  /** Resolves at the end of the sound. Never fails: a beep that cannot be heard is no reason to stop anything. */
  async play(sound: Sound): Promise<void> {
    if (this.isDisabled) return;
    try {
      const media = (await this.adapter).load(sound);
      media.play();
      await media.ended.finally(() => media.release()); // a phone has only a few players
    } catch (error) {
      this.log.warn(`Playing ${sound.name} failed`, error);
    }
  }

  /** Repeats a sound until `stop`, for the first time one interval from now. Never fails. */
  async loop(sound: Sound, options: LoopOptions = {}): Promise<void> {
    if (this.isDisabled || (this.current && options.doNotOverride)) return;
    this.stop();
    const loop: Loop = (this.current = { name: sound.name });
    const { maxVolume = 100, interval = sound.loopIntervalInMs ?? LOOP_INTERVAL_MS } = options;
    // Not waited for: the alarm sounds whatever becomes of the volume.
    if (options.increaseVolumeStepByStep) this.volume.rise(maxVolume).catch(() => undefined);
    else if (options.keepAtMax) this.volume.hold(maxVolume).catch(() => undefined);

    this.log.file.info(`Looping Sound: ${sound.name}`);
    try {
      const adapter = await this.adapter;
      if (this.current !== loop) return;
      const media = (loop.media = adapter.load(sound));
      media.ended.catch((error: unknown) => void this.log.warn('Looping sound failed', error));
      loop.timer = setInterval(() => media.play(), interval);
    } catch (error) {
      this.log.warn('Looping sound failed', error);
    }
  }

  /** Ends the loop, or only that of the given sound, and gives the user's volume back. */
  stop(sound?: Sound): void {
    const loop = this.current;
    if (!loop || (sound && sound.name !== loop.name)) return;
    this.current = undefined;
    clearInterval(loop.timer);
    this.volume.restore();
    loop.media?.release();
    this.log.file.info(`Looping Sound stopped: ${loop.name}`);
  }

  private get isDisabled(): boolean {
    return this.config.stage.dev.disable.sound;
  }

  private async chooseAdapter(phone: MediaPlugin, page: HTML5Audio, platform: Platform): Promise<AudioAdapter> {
    if (platform.isBrowser) return page;
    await platform.ready(); // a service that sounds alarms may ask for this one earlier
    return phone.onLoad().then(
      () => phone,
      () => page,
    );
  }
}

/** Start-up step. */
export function startAudio(): void {
  service(Platform).onReady(() => service(AudioService));
}
