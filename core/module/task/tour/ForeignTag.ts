import { Injectable, inject } from '@angular/core';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { KeyScanner } from 'core/module/scannable/key/KeyScanner';
import { ScannableType } from 'core/module/scannable/ScannableType';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { PopupService } from 'core/utils/popup/PopupService';

const KEY_TYPES: unknown[] = [ScannableType.KEY, ScannableType.KEY_RING];

/** A tag that belongs to no point of the walk may still hang on a key. */
@Injectable({ providedIn: 'root' })
export class ForeignTag {
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly keys = inject(KeyDAO);
  private readonly keyScanner = inject(KeyScanner);
  private readonly popups = inject(PopupService);

  /** The server's answer may come when nobody waits for it any more. */
  async handle(tagId: string, isAwaited: () => boolean): Promise<void> {
    const known = this.keys.findKeyByTagId(tagId);
    if (known) return this.keyScanner.open(known);
    let failure: unknown;
    const scannable = await this.checkpoints.getScannableByTagId(tagId).catch((error: unknown) => {
      failure = error;
      return undefined;
    });
    if (!isAwaited()) return;
    if (KEY_TYPES.includes(scannable?.type)) return this.keyScanner.open(scannable as KeyRecord);
    const isOffline = failure instanceof HTTPReject && failure.connectionFailed;
    const templateI18n = isOffline ? 'NO_INTERNET_TO_CHECK_TOUR_POINT' : 'CHECKPOINT_UNKNOWN';
    void this.popups.create({ isAlert: true, templateI18n });
  }
}
