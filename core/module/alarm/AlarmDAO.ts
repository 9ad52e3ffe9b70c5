import { Injectable, inject } from '@angular/core';
import { AlarmBroker } from 'core/module/alarm/AlarmBroker';

@Injectable({ providedIn: 'root' })
export class AlarmDAO {
  private readonly broker = inject(AlarmBroker);

  /** Resolves once the server has it. */
  reportAlarm(): Promise<unknown> {
    return this.broker.reportAlarm(false);
  }

  reportTestAlarm(): Promise<unknown> {
    return this.broker.reportAlarm(true);
  }
}
