import { Injectable, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { AudioService } from 'core/utils/audio/AudioService';
import { Log } from 'core/utils/log/Log';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { ToastService } from 'core/utils/toast/ToastService';

/** Beacons that start and stop the work time. */
export interface ClockCandidates {
  work?: { start?: Beacon; stop?: Beacon };
}

const IN_FRONT_MS = 700;
const IN_A_POCKET = [700, 700, 700, 700, 700, 700];

/** What follows when a guard has passed a beacon: he feels and reads it, and the server hears of it. */
@Injectable({ providedIn: 'root' })
export class BeaconPass {
  private readonly audio = inject(AudioService);
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly log = inject(Log);
  private readonly notifications = inject(NotificationService);
  private readonly status = inject(HardwareStatus);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);

  report(beacon: Beacon): void {
    this.notifyUser(beacon);
    if (beacon.jobs) void this.audio.play(this.audio.SOUNDS.BEEP2);
    // The server knows beacons by their address, also those that an iPhone has recognised by their number.
    this.checkpoints
      .scan(new Beacon({ ...beacon, classifier: beacon.mac }))
      .catch((error: unknown) => void this.log.error('The scan of a beacon is not stored', error));
    this.notifications
      .show('BEACON_SCANNED_NOTIFICATION', beacon.parent?.name, this.notifications.CHANNEL.BEACON, {
        alwaysShow: true,
        titleParams: { name: beacon.name },
      })
      .catch((error: unknown) => void this.log.warn('No notice of a beacon', error));
  }

  notifyUser({ name }: Beacon): void {
    this.vibration.vibrate(this.status.view.active ? IN_FRONT_MS : IN_A_POCKET);
    void this.audio.play(this.audio.SOUNDS.BEEP);
    this.toasts.showShortToast('BEACON_SCANNED', { i18nParam: { name } });
  }

  /** Of those that were passed, in their order, the first one for each. */
  clockCandidates(passed: readonly Beacon[]): ClockCandidates {
    const start = passed.find(({ workTimeTrack }) => workTimeTrack.start);
    const stop = passed.find(({ workTimeTrack }) => workTimeTrack.stop);
    return { work: { start, stop } };
  }
}
