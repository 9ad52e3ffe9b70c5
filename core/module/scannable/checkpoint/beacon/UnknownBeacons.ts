import { Injectable, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { HTTPReject } from 'core/utils/http/HTTPReject';

/** A beacon speaks many times a second; the server is not asked as often. */
const PAUSE_MS = 10_000;

/** Asks the server about beacons that the phone does not know: one question a beacon at a time. */
@Injectable({ providedIn: 'root' })
export class UnknownBeacons {
  private readonly scannables = inject(ScannableDAO);
  /** By classifier, since when nothing is asked, in ms since 1970. */
  private readonly asked = new Map<string, number>();

  async find(classifier: string): Promise<Beacon | undefined> {
    const askedAt = this.asked.get(classifier);
    if (askedAt !== undefined && askedAt + PAUSE_MS > Date.now()) return undefined;
    this.asked.set(classifier, Infinity);
    try {
      const found = await this.scannables.get(classifier);
      return found instanceof Beacon ? found : undefined;
    } catch (error) {
      const isAnswer = error instanceof HTTPReject && error.stack === 'REQUESTED_NOT_FOUND';
      this.asked.set(classifier, isAnswer ? Infinity : Date.now());
      return undefined;
    }
  }

  forget(): void {
    this.asked.clear();
  }
}
