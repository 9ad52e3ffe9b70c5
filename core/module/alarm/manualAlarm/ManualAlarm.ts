import { Injectable, inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import { AlarmButtonService } from 'core/module/alarm/manualAlarm/AlarmButtonService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';

const ALARM: Alarm = {
  isManual: true,
  subTitleI18n: 'MANUAL_ALARM_EXECUTED',
  templateI18n: 'MANUAL_ALARM_EXECUTED_HINT',
};

/** The alarm that a guard raises himself, by holding the SOS key. */
@Injectable({ providedIn: 'root' })
export class ManualAlarm {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private key?: AlarmButtonService;

  activate(): void {
    this.key = service(AlarmButtonService);
    this.key.init().catch((error: unknown) => void this.log.warn('No SOS key on this phone', error));
    this.key.bind(() => this.raise());
    this.log.file.info('ManualAlarm - activated');
  }

  deactivate(): void {
    if (!this.key) return;
    this.key.unbind();
    this.key = undefined;
    this.log.file.info('ManualAlarm - deactivated');
  }

  private raise(): void {
    this.hooks.execute(this.hooks.HOOK.ALARM, ALARM);
    this.log.file.info('ManualAlarm - executed');
  }
}
