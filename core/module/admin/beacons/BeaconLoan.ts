import { Injectable, inject } from '@angular/core';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { ScannerLoans } from 'core/module/scannable/checkpoint/beacon/ScannerLoans';
import { BeaconModal } from 'core/module/scannable/checkpoint/beacon/ui/BeaconModal';
import { ScanService } from 'core/module/scannable/ScanService';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import { Log } from 'core/utils/log/Log';

interface Loan {
  /** Nothing is given back to the next one: whoever logs in starts the scanner for himself. */
  login: number;
  hasStash?: boolean;
}

/** Lends the beacon scanner to a supervisor who sets beacons up, and gives it back to the guard in him. */
@Injectable({ providedIn: 'root' })
export class BeaconLoan {
  private readonly beacons = inject(BeaconDAO);
  private readonly entry = inject(BeaconModal);
  private readonly loans = inject(ScannerLoans);
  private readonly log = inject(Log);
  private readonly login = inject(CurrentLogin);
  private readonly scanner = inject(BeaconScanner);
  private readonly scans = inject(ScanService);
  private loan?: Loan;

  begin(): Promise<void> {
    const loan: Loan = (this.loan = { login: this.login.id });
    return this.step(loan, async () => {
      loan.hasStash = await this.scanner.stashState();
      // The phone may have taken so long that the supervisor has left.
      if (this.loan === loan) await this.scanner.startListening({ isAdmin: true });
    });
  }

  /** Whatever becomes of one step, the next one follows: otherwise no beacon would count any more. */
  async end(): Promise<void> {
    const { loan } = this;
    if (!loan) return;
    this.loan = undefined;
    const isOver = () => !!this.loan || this.login.id !== loan.login;
    await this.step(loan, () =>
      loan.hasStash ? this.scanner.startListening({ fromStash: true }) : this.scanner.stopListening(),
    );
    if (isOver()) return;
    await this.beacons.fetch().catch((error: unknown) => void this.log.warn('The old list of beacons stays', error));
    await this.step(loan, async () => {
      if (!isOver() && !this.loans.isOnWalk) await this.scans.restart();
    });
    if (!isOver()) this.entry.addHeader();
  }

  private step({ login }: Loan, work: () => Promise<void>): Promise<void> {
    return this.loans
      .inTurn(async () => {
        if (this.login.id === login) await work();
      })
      .catch((error: unknown) => void this.log.warn('Beacon scanner', error));
  }
}
