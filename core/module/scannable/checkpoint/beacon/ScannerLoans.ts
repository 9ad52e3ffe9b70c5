import { Injectable } from '@angular/core';

/**
 * Walks and the set-up of beacons borrow the beacon scanner, which puts only one state aside. So whoever takes it or gives
 * it back waits for the one before.
 */
@Injectable({ providedIn: 'root' })
export class ScannerLoans {
  /** A walk has it, maybe only to silence it. */
  isOnWalk = false;
  private last: Promise<unknown> = Promise.resolve();

  inTurn(work: () => Promise<void>): Promise<void> {
    const done = this.last.then(work);
    this.last = done.catch(() => undefined);
    return done;
  }
}
