import { Injectable, inject } from '@angular/core';
import type { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';

interface Listener {
  onVisit: (fence: CircularGeoFence, position: Position) => void;
  /** Whether a visit counts now. */
  isExpected: (fence: CircularGeoFence) => boolean;
  /** The scanner could not start and was stopped again. */
  onFailure: () => void;
}

/** Runs the geofence scanner for one walk at a time. */
@Injectable({ providedIn: 'root' })
export class TourGeoFences {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly scanner = inject(GeoFenceScanner);
  /** The phone takes its time to start and to stop; a step waits for the one before. */
  private last: Promise<unknown> = Promise.resolve();

  /** Returns what ends it. */
  watch(fences: CircularGeoFence[], { onVisit, isExpected, onFailure }: Listener): () => void {
    const { GEO_FENCE_VISITED } = this.hooks.HOOK;
    // First: the last position may be a visit already.
    const deregister = this.hooks.register(GEO_FENCE_VISITED, onVisit, { priority: this.hooks.PRIORITY.HIGH });
    let isWanted = true;
    const start = async () => {
      if (!isWanted) return;
      try {
        await this.scanner.startListening(fences, isExpected);
      } catch (error) {
        if (error === NO_ANSWER) {
          await this.scanner.stopListening();
          this.inTurn(start);
          return;
        }
        this.log.warn('The geofence scanner did not start', error);
        isWanted = false;
        deregister();
        await this.scanner.stopListening();
        onFailure();
      }
    };
    this.inTurn(start);
    return () => {
      deregister();
      if (isWanted) this.inTurn(() => this.scanner.stopListening());
      isWanted = false;
    };
  }

  private inTurn(work: () => Promise<unknown>): void {
    this.last = this.last
      .then(work)
      .catch((error: unknown) => void this.log.warn('Geofences are still watched', error));
  }
}
