import { inject } from '@angular/core';
import { Countdown } from 'core/module/alarm/Countdown';
import { AudioService } from 'core/utils/audio/AudioService';
import { FullAttention } from 'core/utils/screen/FullAttention';

const FULL_ATTENTION_AFTER_MS = 30_000;

/** Tells a guard that he is not protected as he believes: first by a sound, then with all that the phone can do. */
export class AttentionCall {
  private readonly attention = inject(FullAttention);
  private readonly audio = inject(AudioService);
  private readonly patience: Countdown;
  private release?: () => void;

  /** With the name of its timer on the phone. */
  constructor(timer: string) {
    this.patience = new Countdown(timer);
  }

  /** The sound alone has not been enough. */
  get isUrgent(): boolean {
    return !!this.release;
  }

  start(onUrgent?: () => void): void {
    const { CONNECTION_LOST } = this.audio.SOUNDS;
    void this.audio.loop(CONNECTION_LOST, { increaseVolumeStepByStep: true, doNotOverride: true });
    this.patience.start(FULL_ATTENTION_AFTER_MS, () => {
      this.release = this.attention.hold({ pushyVibration: true });
      onUrgent?.();
    });
  }

  stop(): void {
    this.audio.stop(this.audio.SOUNDS.CONNECTION_LOST);
    this.patience.stop();
    this.release?.();
    this.release = undefined;
  }
}
