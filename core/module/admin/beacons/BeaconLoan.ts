import { Injectable, inject } from '@angular/core';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { BeaconModal } from 'core/module/scannable/checkpoint/beacon/ui/BeaconModal';
import { ScanService } from 'core/module/scannable/ScanService';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { Log } from 'core/utils/log/Log';

/** Lends the beacon scanner to a supervisor who sets beacons up, and gives it back to the guard in him. */
@Injectable({ providedIn: 'root' })
export class BeaconLoan {
  private readonly beacons = inject(BeaconDAO);
  private readonly entry = inject(BeaconModal);
  private readonly log = inject(Log);
  private readonly login = inject(CurrentLogin);
  private readonly scanner = inject(BeaconScanner);
  private readonly scans = inject(ScanService);
  private isLent = false;
  private hasStash = false;
  /** Each step waits here for the one before, also when the supervisor is back at once. */
  private last: Promise<unknown> = Promise.resolve();

  begin(): Promise<void> {
    this.isLent = true;
    return this.step(async () => {
      if (this.scanner.bScanActive) {
        await this.scanner.stashState();
        this.hasStash = true;
      }
      await this.scanner.startListening({ isAdmin: true });
    });
  }

  /** Whatever becomes of one step, the next one follows: otherwise no beacon would count any more. */
  async end(): Promise<void> {
    this.isLent = false;
    const login = this.login.id;
    const isOver = () => this.isLent || this.login.id !== login;
    await this.step(async () => {
      const fromStash = this.hasStash;
      this.hasStash = false;
      await (fromStash ? this.scanner.startListening({ fromStash }) : this.scanner.stopListening());
    });
    if (isOver()) return;
    await this.beacons.fetch().catch((error: unknown) => void this.log.warn('The old list of beacons stays', error));
    await this.step(async () => {
      if (isOver()) return;
      await this.scans.restart();
    });
    if (!isOver()) this.entry.addHeader();
  }

  private step(work: () => Promise<void>): Promise<void> {
    const done = this.last.then(work).catch((error: unknown) => void this.log.warn('Beacon scanner', error));
    this.last = done;
    return done;
  }
}
