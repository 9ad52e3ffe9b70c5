import { Injectable, inject } from '@angular/core';
import type { AlarmProfile } from 'core/module/alarm/AlarmProfile';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { PhoneCallPlugin } from 'core/utils/phone/PhoneCallPlugin';
import { PhoneCallState } from 'core/utils/phone/PhoneCallState';
import { PhoneCallStatePlugin } from 'core/utils/phone/PhoneCallStatePlugin';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';

const BEGINS_WITHIN_MS = 3000;
/** For phones that don't tell how a call goes. */
const DIALLED_MS = 500;

/** The phone call that an alarm begins with: somebody may hear what is going on. */
@Injectable({ providedIn: 'root' })
export class AlarmCall {
  private readonly calls = inject(HardwareStatus).calls;
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly phone = inject(PhoneCallPlugin);
  private readonly states = inject(PhoneCallStatePlugin);
  private readonly time = inject(Time);

  /** Resolves at the end of the call, or soon when there is none. Never fails: the siren comes afterwards. */
  async make(profile?: AlarmProfile): Promise<void> {
    const number = profile?.alarmPhone;
    if (!number || !this.calls.enabled) return;
    try {
      this.log.file.info(`AlarmManager - phoning home - ${number}`);
      this.phone.callNumber(number).catch((error: unknown) => void this.log.warn('Alarm call failed', error));
      if (!this.states.isInstalled()) return await this.time.delay(DIALLED_MS);
      await this.time.wait(() => this.calls.state === PhoneCallState.OFFHOOK, BEGINS_WITHIN_MS);
      await this.endOfCall();
    } catch (reason) {
      this.log.warn('Alarm call did not get through', reason);
    }
  }

  private endOfCall(): Promise<void> {
    return new Promise((resolve) => {
      const { PHONE_CALL_STATUS_CHANGE } = this.hooks.HOOK;
      const stop = this.hooks.register(PHONE_CALL_STATUS_CHANGE, (state: string) => {
        if (state !== PhoneCallState.IDLE) return;
        stop();
        resolve();
      });
    });
  }
}
