import { Injectable, inject } from '@angular/core';
import { Key } from 'core/module/scannable/key/Key';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { KeyRing } from 'core/module/scannable/key/KeyRing';
import { KeyScanner } from 'core/module/scannable/key/KeyScanner';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { isUnanswered } from 'core/utils/http/isUnanswered';
import { PopupService } from 'core/utils/popup/PopupService';
import { Time } from 'core/utils/time/Time';

/** Nothing tells the guard meanwhile that his scan was noticed. */
const LOOK_UP_MS = 5000;

/** A tag that belongs to no point of the walk may still hang on a key. */
@Injectable({ providedIn: 'root' })
export class ForeignTag {
  private readonly keys = inject(KeyDAO);
  private readonly keyScanner = inject(KeyScanner);
  private readonly popups = inject(PopupService);
  private readonly scannables = inject(ScannableDAO);
  private readonly time = inject(Time);

  /** The server's answer may come when nobody waits for it any more. */
  async handle(tagId: string, isAwaited: () => boolean): Promise<void> {
    const known = this.keys.findKeyByTagId(tagId);
    if (known) return this.keyScanner.open(known);
    let failure: unknown;
    const scannable = await this.scannables.get(tagId, this.time.delay(LOOK_UP_MS)).catch((error: unknown) => {
      failure = error;
      return undefined;
    });
    if (!isAwaited()) return;
    if (scannable instanceof Key || scannable instanceof KeyRing) return this.keyScanner.open(scannable as KeyRecord);
    const isOffline = isUnanswered(failure);
    const templateI18n = isOffline ? 'NO_INTERNET_TO_CHECK_TOUR_POINT' : 'CHECKPOINT_UNKNOWN';
    void this.popups.create({ isAlert: true, templateI18n });
  }
}
