import { Injectable } from '@angular/core';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { Broker } from 'core/utils/http/Broker';

@Injectable({ providedIn: 'root' })
export class ScannableBroker extends Broker {
  /** A tag may hold any text, also one with a meaning in addresses. */
  get(identifier: string, canceller?: PromiseLike<unknown>): Promise<ScannableRecord | 0 | '0' | null> {
    return this.httpGet(`scannables?identifier=${encodeURIComponent(identifier)}`, { canceller });
  }
}
