import { Injectable, inject } from '@angular/core';
import { OfflineModeStorage } from 'core/module/offlineMode/OfflineModeStorage';
import { OfflineScan } from 'core/module/offlineMode/OfflineScan';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { HTTPResponseCode } from 'core/utils/http/HTTPResponseCode';
import { Log } from 'core/utils/log/Log';
import { NetworkService } from 'core/utils/network/NetworkService';

/** The wait popup of the tag reader has gone by then. */
const SHOWN_AFTER_MS = 1000;

/** The scans of the offline mode. They outlive its screen, as does the pass that uploads them. */
@Injectable({ providedIn: 'root' })
export class OfflineScans {
  /** Newest first; the done ones as long as the screen is open. */
  list: OfflineScan[] = [];
  /** There is a connection, and the server does not take what is left. */
  isStuck = false;
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly log = inject(Log);
  private readonly network = inject(NetworkService);
  private readonly storage = inject(OfflineModeStorage);
  /** Read a moment ago, stored and not shown yet. */
  private fresh: OfflineScan[] = [];
  private pass?: Promise<void>;

  get doneCount(): number {
    return this.list.filter(({ synced }) => synced).length;
  }

  get areDone(): boolean {
    return !this.fresh.length && this.list.every(({ synced }) => synced);
  }

  /** For a new screen. A pass under way goes on with the same scans. */
  open(): void {
    this.isStuck = false;
    if (this.pass || this.fresh.length) this.list = this.list.filter(({ synced }) => !synced);
    else this.list = (this.storage.get() ?? []).map((scan) => new OfflineScan({ ...scan, syncing: false }));
  }

  record(classifier: string): void {
    const scan = new OfflineScan({ classifier });
    this.isStuck = false;
    this.fresh.unshift(scan);
    this.store();
    setTimeout(() => {
      this.fresh = this.fresh.filter((one) => one !== scan);
      this.list = [scan, ...this.list];
    }, SHOWN_AFTER_MS);
  }

  /** One after another. Whoever calls during a pass waits for its end. */
  upload(canceller: PromiseLike<unknown>): Promise<void> {
    return (this.pass ??= this.uploadAll(canceller).finally(() => (this.pass = undefined)));
  }

  private async uploadAll(canceller: PromiseLike<unknown>): Promise<void> {
    let isAnswered = false;
    for (const scan of this.list.filter(({ synced }) => !synced)) {
      isAnswered = (await this.uploadOne(scan, canceller)) || isAnswered;
      // A single request may fail for ever, at a gateway or without any answer, while all others pass. Nobody waits for
      // the end of the pass to go on: with a silent server it takes a minute and a half for each scan.
      this.isStuck ||= !scan.synced && (isAnswered || this.network.online);
    }
    this.isStuck &&= !this.areDone;
  }

  /** Tells whether anybody has answered. */
  private async uploadOne(scan: OfflineScan, canceller: PromiseLike<unknown>): Promise<boolean> {
    scan.syncing = true;
    try {
      await this.checkpoints.scanNow(scan, Date.parse(scan.timestamp), canceller);
      scan.synced = true;
    } catch (error) {
      const { REQUESTED_NOT_FOUND, NOT_ALLOWED } = HTTPResponseCode.ERROR;
      const reason = error instanceof HTTPReject ? error.stack : undefined;
      if (reason === REQUESTED_NOT_FOUND) scan.failed = 'NOT_FOUND';
      else if (reason === NOT_ALLOWED) scan.failed = 'NOT_ALLOWED';
      scan.synced = !!scan.failed;
      if (!scan.synced) this.log.warn('A scan of the offline mode waits for the next pass', error);
      return error instanceof HTTPReject && error.status !== -1;
    } finally {
      scan.syncing = false;
      this.store();
    }
    return true;
  }

  private store(): void {
    this.storage.set([...this.fresh, ...this.list].filter(({ synced }) => !synced));
  }
}
