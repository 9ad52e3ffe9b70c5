import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { alarmOutline, wifiOutline } from 'ionicons/icons';
import { AlarmDialog } from 'core/module/alarm/dialog/AlarmDialog';
import { singleDigit } from 'core/module/alarm/dialog/singleDigit';
import { TechnicalAlarm } from 'core/module/alarm/technicalAlarm/TechnicalAlarm';
import { TimeAlarm } from 'core/module/alarm/timeAlarm/TimeAlarm';
import { DeviceDAO } from 'core/module/device/DeviceDAO';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { Color } from 'core/utils/Color';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';

addIcons({ alarmOutline, wifiOutline });

const NO_CONNECTION = { icon: 'wifi-outline', flash: true, flashInfinite: true, color: Color.ASSERTIVE };

/** The entry of the bar that shows a lone worker that he is protected, and for how long. */
@Injectable({ providedIn: 'root' })
export class AlarmModal {
  private readonly devices = inject(DeviceDAO);
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly modals = inject(ModalService);
  private readonly technicalAlarm = inject(TechnicalAlarm);
  private readonly timeAlarm = inject(TimeAlarm);
  private readonly entry = new HeaderEntry({
    icon: 'alarm-outline',
    class: 'alarm',
    label: 'ALARM',
    priority: Priority.HIGH,
    open: () =>
      void this.modals.create({
        component: AlarmDialog,
        name: 'AlarmModal',
        fitContent: true,
        backdropClickToClose: false,
      }),
  });
  private stopTicking?: () => void;

  init(): void {
    const { LOGIN_COMPLETE, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, () => this.addHeaderEntry());
    this.hooks.register(RESET_APP, () => this.removeHeaderEntry());
  }

  private addHeaderEntry(): void {
    this.removeHeaderEntry();
    if (!this.devices.getSettings()?.alarmprofile) return;
    this.refresh();
    this.header.add(this.entry);
    this.stopTicking = this.hooks.register(this.hooks.HOOK.TICK, () => this.refresh());
  }

  private removeHeaderEntry(): void {
    this.stopTicking?.();
    this.header.remove(this.entry);
  }

  /** A timer that does not run shows no time: an old one would look like protection. */
  private refresh(): void {
    this.entry.pill = singleDigit(this.timeAlarm.oTimer?.details.display.ms);
    const { isOffline, oTimer } = this.technicalAlarm;
    this.entry.notification = isOffline && oTimer ? NO_CONNECTION : undefined;
  }
}
