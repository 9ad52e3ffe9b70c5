import { Injectable, inject } from '@angular/core';
import type { Alarm } from 'core/module/alarm/Alarm';
import { AlarmButtonService } from 'core/module/alarm/manualAlarm/AlarmButtonService';
import { debugObject } from 'core/module/debug/debugObject';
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
    void this.bind(this.key);
    void this.offerToDevelopers(this.key);
    this.log.file.info('ManualAlarm - activated');
  }

  deactivate(): void {
    if (!this.key) return;
    this.key.unbind();
    this.key = undefined;
    delete debugObject()?.sosButton;
    this.log.file.info('ManualAlarm - deactivated');
  }

  /** After a restart the phone may still be getting ready. */
  private async bind(key: AlarmButtonService): Promise<void> {
    await key.onLoad().catch(() => undefined);
    if (this.key !== key) return; // he has left meanwhile
    key.init().catch((error: unknown) => void this.log.warn('No SOS key on this phone', error));
    key.bind(() => this.raise());
  }

  /** For phones without the key. The login that activates the alarm may be the one that brings the developer tools. */
  private async offerToDevelopers(key: AlarmButtonService): Promise<void> {
    await Promise.resolve();
    const tools = debugObject();
    if (tools && this.key === key) tools.sosButton = () => this.raise();
  }

  private raise(): void {
    this.hooks.execute(this.hooks.HOOK.ALARM, ALARM);
    this.log.file.info('ManualAlarm - executed');
  }
}
