import { Injectable, inject } from '@angular/core';
import { AlarmBroker } from 'core/module/alarm/AlarmBroker';

@Injectable({ providedIn: 'root' })
export class AlarmDAO {
  private readonly broker = inject(AlarmBroker);

  /** Resolves once the server has it. One that the phone raises by itself is no sign of life of the guard. */
  reportAlarm(isAutomated = false): Promise<unknown> {
    return this.broker.reportAlarm(false, isAutomated);
  }

  reportTestAlarm(): Promise<unknown> {
    return this.broker.reportAlarm(true);
  }
}
