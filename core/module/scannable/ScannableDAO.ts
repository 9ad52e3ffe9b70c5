/*
 * Looks up on the server what belongs to a scanned id and maps the record to its model. Loading
 * and mapping run together inside `duringLoad`, and keys and key rings pass through `KeyDAO`
 * before the caller sees them.
 */
import { Injectable, inject } from '@angular/core';
import { Key } from 'core/module/scannable/key/Key';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { KeyRing } from 'core/module/scannable/key/KeyRing';
import { mapScannable } from 'core/module/scannable/mapScannable';
import type { Scannable } from 'core/module/scannable/Scannable';
import { ScannableBroker } from 'core/module/scannable/ScannableBroker';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { DAO } from 'core/utils/http/DAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';

@Injectable({ providedIn: 'root' })
export class ScannableDAO extends DAO {
  private readonly broker = inject(ScannableBroker);
  private readonly keys = inject(KeyDAO);
  private readonly unsent = inject(UnsentChanges);

  map(record: ScannableRecord): Scannable | undefined {
    return mapScannable(record);
  }

  /** What the server knows under this id; nothing when it knows none. */
  async get(identifier: string, canceller?: PromiseLike<unknown>): Promise<Scannable | undefined> {
    // The correction of keys belongs inside the callback, so that it is part of the same load. A
    // failed request rejects and is not taken for an unknown id.
    return this.unsent.duringLoad(async () => {
      const record = await this.broker.get(identifier, canceller);
      // null and the number 0 are falsy, but the text '0' is not and needs its own test. All three
      // become undefined.
      const scannable = record && record !== '0' ? this.map(record) : undefined;
      if (scannable instanceof Key || scannable instanceof KeyRing) this.keys.putBackHandOvers(scannable as KeyRecord);
      return scannable;
    });
  }
}
