import { Injectable, inject } from '@angular/core';
import type { AlarmButtonConfig } from 'core/module/alarm/manualAlarm/AlarmButtonConfig';
import { AlarmButtonWarningPopup } from 'core/module/alarm/manualAlarm/AlarmButtonWarningPopup';
import { sosKeyOf } from 'core/module/alarm/manualAlarm/sosKeyOf';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { Device } from 'core/utils/platform/Device';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { untilAnswered } from 'core/utils/plugin/untilAnswered';

interface AlarmButton {
  listen(ok: Success, err: Failure, keys: AlarmButtonConfig[]): void;
  /** Without a function the key reports nothing more. */
  setCallback(report?: (msLeft?: number) => void): void;
}

const PULSE_MS = 100;
const TRIGGER_MS = 1000;

/** The red key of phones for lone workers. */
@Injectable({ providedIn: 'root' })
export class AlarmButtonService extends PluginManager<AlarmButton> {
  private readonly vibration = inject(VibrationService);
  private readonly warning = inject(AlarmButtonWarningPopup);
  private isPausing = false;
  private isBound = false;

  constructor() {
    super({ PLUGIN_PATH: 'plugins.alarmButton', PLUGIN_NAME: 'AlarmButtonService' });
  }

  /** Tells the phone which key to watch, again if it does not answer: a key that nobody watches calls no one. */
  init(): Promise<void> {
    return untilAnswered(
      () => this.askBy('listen', (member, ok, err) => member(ok, err, sosKeyOf(Device.model))),
      () => this.isBound,
    );
  }

  /** Called once the key was held for long enough. */
  bind(callback: () => unknown): void {
    this.isBound = true;
    this.ex('setCallback')((msLeft) => {
      if (typeof msLeft === 'number') return this.warn(msLeft);
      this.vibration.vibrate(TRIGGER_MS);
      this.warning.close();
      callback();
    });
  }

  unbind(): void {
    this.isBound = false;
    this.ex('setCallback')();
  }

  /** The pulses come faster as the alarm draws nearer. */
  private warn(msLeft: number): void {
    if (!this.isPausing) {
      this.vibration.vibrate(PULSE_MS);
      this.isPausing = true;
      setTimeout(() => (this.isPausing = false), PULSE_MS * Math.round(msLeft / 1000));
    }
    this.warning.open(msLeft);
  }
}
