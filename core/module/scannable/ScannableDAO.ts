import { Injectable, inject } from '@angular/core';
import { mapScannable } from 'core/module/scannable/mapScannable';
import type { Scannable } from 'core/module/scannable/Scannable';
import { ScannableBroker } from 'core/module/scannable/ScannableBroker';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { DAO } from 'core/utils/http/DAO';

@Injectable({ providedIn: 'root' })
export class ScannableDAO extends DAO {
  private readonly broker = inject(ScannableBroker);

  map(record: ScannableRecord): Scannable | undefined {
    return mapScannable(record);
  }

  /** What the server knows under this id; nothing when it knows none. */
  async get(identifier: string, canceller?: PromiseLike<unknown>): Promise<Scannable | undefined> {
    const record = await this.broker.get(identifier, canceller);
    return record && record !== '0' ? this.map(record) : undefined;
  }
}
