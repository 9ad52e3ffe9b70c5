/*
 * Ties the scanners for tags and beacons to the login. `init` only registers hooks: a completed
 * login starts both scanners and queues left-over tags, a reset of the app stops the scanners.
 * Beacons are read from the session at each start, so a changed list takes effect only with
 * `restart`.
 */
import { Injectable, inject } from '@angular/core';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { NFCScanner } from 'core/module/scannable/checkpoint/tag/NFCScanner';
import { UnknownTags } from 'core/module/scannable/checkpoint/tag/UnknownTags';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';

/** Scans checkpoints for as long as somebody is logged in. */
@Injectable({ providedIn: 'root' })
export class ScanService {
  readonly nfc = inject(NFCScanner);
  readonly beacons = inject(BeaconScanner);
  private readonly hooks = inject(HookService);
  private readonly known = inject(BeaconDAO);
  private readonly log = inject(Log);
  private readonly unknownTags = inject(UnknownTags);

  init(): void {
    const { LOGIN_COMPLETE, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, () => {
      // Neither call waits for the other, and each catches its own failure: trouble with the
      // beacon scan does not keep the left-over tags from being queued.
      this.startScanListener().catch((error: unknown) => void this.log.warn('The beacon scan did not start', error));
      this.unknownTags
        .queueLeftOvers()
        .catch((error: unknown) => void this.log.error('Tags wait for the next login', error));
    });
    this.hooks.register(RESET_APP, () => {
      this.stopScanListener().catch(() => undefined); // none was running
    });
  }

  /** With the beacons that the session holds by now. */
  async restart(): Promise<void> {
    // A rejected stop must not prevent the new start, so it is swallowed before going on.
    await this.stopScanListener().catch(() => undefined); // none was running
    await this.startScanListener();
  }

  /**
   * Tags are listened for in any case. Without beacons in the session the beacon scanner is not
   * started, and that is no failure.
   */
  private async startScanListener(): Promise<void> {
    this.nfc.startListening();
    const beacons = this.known.list();
    if (beacons.length) await this.beacons.startListening({ beacons });
  }

  /**
   * The promise tells only of the beacon scanner; the result of the tag scanner is not looked at.
   */
  private stopScanListener(): Promise<void> {
    this.nfc.stopListening();
    return this.beacons.stopListening();
  }
}

export function startScanning(): void {
  service(ScanService).init();
}
