/*
 * After a login, shows an alert on certain phone models about setting up their alarm button, and
 * remembers that it did. The check runs at each completed login and ends early when the model has
 * no hint, the profile has no alert button, or the alert was shown before.
 */
import { Injectable, inject } from '@angular/core';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HookService } from 'core/utils/HookService';
import { Device } from 'core/utils/platform/Device';
import { PopupService } from 'core/utils/popup/PopupService';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';
import { Time } from 'core/utils/time/Time';
import type { KeyOrText } from 'core/utils/translation/translate';

/** Phones whose red key does nothing before it is given to the app in their own settings. */
const HINTS: Partial<Record<string, KeyOrText>> = {
  XP8800: 'SONIM_XP8_ALARM_BUTTON_REMINDER',
  'Action-X3': 'ACTION_X3_ALARM_BUTTON_REMINDER',
};
const SHOWN_AFTER_MS = 1500;

@Injectable({ providedIn: 'root' })
class AlarmButtonSettingsReminderStorage extends LocalStorageApp<boolean> {
  constructor() {
    super('alarm_button_reminder_shown');
  }
}

/** Tells once how the red key gets to the app. */
@Injectable({ providedIn: 'root' })
export class AlarmButtonSettingsReminder {
  private readonly devices = inject(DeviceDAO);
  private readonly hooks = inject(HookService);
  private readonly popups = inject(PopupService);
  private readonly shown = inject(AlarmButtonSettingsReminderStorage);
  private readonly time = inject(Time);

  init(): void {
    this.hooks.register(this.hooks.HOOK.LOGIN_COMPLETE, () => void this.check());
  }

  async check(): Promise<void> {
    // The model has to match a key exactly, including case. An unknown or missing model finds no
    // hint.
    const hint = HINTS[Device.model ?? ''];
    if (!hint || !this.devices.getSettings()?.alarmprofile?.alertButton || this.shown.get()) return;
    await this.time.delay(SHOWN_AFTER_MS);
    await this.popups.create({ isAlert: true, titleI18n: 'SETUP', templateI18n: hint, okTextI18n: 'CLOSE' });
    // Stored only after the popup call has succeeded; if that fails, the next login tries again.
    this.shown.set(true);
  }
}
