import { Injectable, inject } from '@angular/core';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { ScannerLoans } from 'core/module/scannable/checkpoint/beacon/ScannerLoans';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';

/** Lends the beacon scanner to a walk and gives it back as it was, whenever and however the walk ends. */
@Injectable({ providedIn: 'root' })
export class TourBeacons {
  private readonly hooks = inject(HookService);
  private readonly loans = inject(ScannerLoans);
  private readonly log = inject(Log);
  private readonly scanner = inject(BeaconScanner);

  /** A walk without beacons only silences the scanner. Returns what ends it. */
  borrow(beacons: readonly Beacon[], onPass: (beacon: Beacon) => void): (sessionEnds: boolean) => void {
    const { scanner } = this;
    let isEnded = false;
    let isStashed = false;
    const deregister = this.hooks.register(this.hooks.HOOK.BEACON_SCAN, (beacon: Beacon) => {
      // What the scanner hears for itself is not for the walk.
      if (scanner.bLocal) onPass(beacon);
    });
    const lend = async () => {
      if (isEnded) return;
      isStashed = await scanner.stashState();
      if (!isEnded && beacons.length) await scanner.startListening({ beacons, isLocal: true });
    };
    this.loans.isOnWalk = true;
    this.inTurn(lend);

    return (sessionEnds) => {
      isEnded = true;
      this.loans.isOnWalk = false;
      deregister();
      this.inTurn(async () => {
        // The scanner ends with the session by itself; what it did before belongs to a user who has left.
        if (sessionEnds) return;
        if (isStashed) await scanner.startListening({ fromStash: true });
        else if (scanner.bLocal) await scanner.stopListening();
      });
    };
  }

  private inTurn(work: () => Promise<void>): void {
    this.loans.inTurn(work).catch((error: unknown) => {
      // Bluetooth is off: the scanner goes on by itself when it is on again.
      this.log.file.info('The beacon scanner did not switch', error);
    });
  }
}
