import { Injectable } from '@angular/core';
import type { FormRecord } from 'core/module/task/form/FormRecord';
import { Broker } from 'core/utils/http/Broker';

@Injectable({ providedIn: 'root' })
export class FormBroker extends Broker {
  get(formId: number | undefined, canceller?: PromiseLike<unknown>): Promise<FormRecord> {
    return this.httpGet('form/{formId}', { ids: { formId }, canceller });
  }
}
