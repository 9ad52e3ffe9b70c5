import { Component, OnDestroy, inject } from '@angular/core';
import { IonButton, IonContent } from '@ionic/angular';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import * as _ from 'core/utils/_';
import { Log } from 'core/utils/log/Log';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ProgressBar } from 'core/utils/progress/ProgressBar';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

const TICK_MS = 100;
const TICKS = 100;
/** Below the strength at the spot, so that the beacon counts just before it. */
const MARGIN_DB = 1;

/** From which signal strength on a beacon counts as scanned. Closes with true when that is decided. */
@Component({
  selector: 'threshold-dialog',
  imports: [IonButton, IonContent, ModalHeader, ProgressBar, TranslatePipe],
  templateUrl: './ThresholdDialog.html',
  styleUrl: './ThresholdDialog.scss',
})
export class ThresholdDialog implements OnDestroy {
  readonly modal = inject<ModalHandle<Beacon, true>>(ModalHandle);
  readonly beacon = this.modal.p;
  recording = false;
  /** What is left of the measurement, in percent. */
  recordTime = 0;
  private readonly beacons = inject(BeaconDAO);
  private readonly log = inject(Log);
  private readonly scanner = inject(BeaconScanner);
  private readonly toasts = inject(ToastService);
  private timer?: ReturnType<typeof setInterval>;

  /** What the measurement would give right now. */
  get measured(): number | undefined {
    const { rssiAvg } = this.beacon;
    return _.isDefined(rssiAvg) ? Number((rssiAvg - MARGIN_DB).toFixed(2)) : undefined;
  }

  ngOnDestroy(): void {
    clearInterval(this.timer);
  }

  /** Takes ten seconds, and goes on until there is a strength to take. */
  record(): void {
    this.recording = true;
    this.recordTime = TICKS;
    this.timer = setInterval(() => {
      const isOver = this.recordTime <= 0;
      this.recordTime--;
      if (!isOver || this.measured === undefined) return;
      clearInterval(this.timer);
      this.recording = false;
      void this.save(this.measured);
    }, TICK_MS);
  }

  async removeSignalThreshold(): Promise<void> {
    if (!_.isDefined(this.beacon.rssiThreshold)) return this.modal.close(true);
    Object.assign(this.beacon, { rssiAvg: undefined, relativeStrength: undefined });
    if (await this.save(undefined)) this.toasts.showLongToast('THRESHOLD_REMOVED');
  }

  /** It is decided when the request is safe in the queue. */
  private async save(rssiThreshold: Beacon['rssiThreshold']): Promise<boolean> {
    const before = this.beacon.rssiThreshold;
    this.goBy(rssiThreshold);
    try {
      await this.beacons.editSignalThreshold(this.beacon);
    } catch (error) {
      this.goBy(before); // or the next try would find nothing to do
      this.log.error('The threshold of a beacon is not stored', error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
      return false;
    }
    this.modal.close(true);
    return true;
  }

  private goBy(rssiThreshold: Beacon['rssiThreshold']): void {
    this.beacon.rssiThreshold = rssiThreshold;
    this.scanner.sync(this.beacon);
  }
}
