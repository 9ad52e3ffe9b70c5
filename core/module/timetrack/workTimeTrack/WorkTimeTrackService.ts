import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { pauseCircle, timeOutline } from 'ionicons/icons';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { StoppedWorkTime } from 'core/module/timetrack/workTimeTrack/ui/StoppedWorkTime';
import { WorkTimeTrackModal } from 'core/module/timetrack/workTimeTrack/ui/WorkTimeTrackModal';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { Color } from 'core/utils/Color';
import { Config } from 'core/utils/config/Config';
import { NoUserSession } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { TagReadings } from 'core/utils/nfc/TagReadings';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';
import { isSafe, type Sent } from 'core/utils/sync/isSafe';
import { ToastService } from 'core/utils/toast/ToastService';

addIcons({ pauseCircle, timeOutline });

const PAUSED = { icon: 'pause-circle', color: Color.CALM, flash: true };

/** The work time where the guard need not open it: in the bar, at a checkpoint, and when his shift begins. */
@Injectable({ providedIn: 'root' })
export class WorkTimeTrackService {
  private readonly config = inject(Config);
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly modal = inject(WorkTimeTrackModal);
  private readonly popups = inject(PopupService);
  private readonly readings = inject(TagReadings);
  private readonly shifts = inject(ShiftDAO);
  private readonly times = inject(WorkTimeTrackDAO);
  private readonly toasts = inject(ToastService);
  private readonly users = inject(UserDAO);
  private readonly vibration = inject(VibrationService);
  private readonly entry = new HeaderEntry({
    icon: 'time-outline',
    class: 'work-time-track-menu',
    label: 'WORK_TIME_SHORT',
    open: () => this.modal.open(),
  });
  private stopTicker?: () => void;

  init(): void {
    const { RESET_APP, LOGIN_COMPLETE, WORK_TIME_TRACK_START, WORK_TIME_TRACK_STOP } = this.hooks.HOOK;
    this.hooks.register(RESET_APP, () => this.removeHeaderEntry());
    this.hooks.register(LOGIN_COMPLETE, () => {
      this.addHeaderEntry();
      this.offerShiftStart();
    });
    // Who may clock by hand has the entry all the time, others as long as their work time runs.
    const update = (changeForOthers: () => void) => {
      const permissions = this.users.getCurrent()?.permissions;
      if (!permissions) return;
      this.updateHeader();
      if (!permissions.workTimeTrack) changeForOthers();
    };
    this.hooks.register(WORK_TIME_TRACK_START, () => update(() => this.addHeaderEntry()));
    this.hooks.register(WORK_TIME_TRACK_STOP, () => update(() => this.removeHeaderEntry()));
  }

  /** For a checkpoint that was scanned: one that may start and stop does the one or the other. */
  manageByCheckPoint({ classifier, workTimeTrack, functions }: CheckPoint): void {
    const user = this.users.getCurrent();
    if (!user) throw new NoUserSession();
    if (this.readings.isRepetition(classifier, this)) return;
    const { timeTrack } = user;
    if (timeTrack && workTimeTrack.stop) void this.stopAtCheckPoint(timeTrack, !!functions.logout);
    else if (!timeTrack && workTimeTrack.start) void this.startAtCheckPoint(!!functions.logout);
  }

  private async startAtCheckPoint(isLeaving: boolean): Promise<void> {
    // At once: what else this scan has to tell comes while the request is being stored, and stays.
    if (!isLeaving) this.popups.closeAll(this.popups.PRIORITY.LOW, true);
    const isStarted = await this.notice(this.times.start());
    if (!isLeaving) this.modal.open(isStarted);
    else if (isStarted) this.toasts.showLongToast('WORK_TIME_TRACKING_ACTIVATED');
  }

  private async stopAtCheckPoint(track: WorkTimeTrack, isLeaving: boolean): Promise<void> {
    track.updateWorkTimeDuration(); // the phone may come out of a pocket
    if (!(await this.notice(this.times.stop()))) return;
    if (isLeaving) this.toasts.showLongToast('WORK_TIME_TRACKING_DEACTIVATED');
    else this.notifyTimeTrackStop(track);
  }

  /** The guard feels that the scan was more than a scan. Gives whether he may read it, too. */
  private async notice(request: Promise<Sent>): Promise<boolean> {
    this.vibration.short();
    try {
      return isSafe(await request);
    } catch (error) {
      this.log.error('The work time is not queued', error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
      return false;
    }
  }

  private notifyTimeTrackStop(track: WorkTimeTrack): void {
    void this.popups.create({
      isAlert: true,
      titleI18n: 'WORK_TIME_TRACKING_DEACTIVATED',
      component: StoppedWorkTime,
      scopeParams: track,
      priority: this.popups.PRIORITY.LOW,
      stackOnSamePriority: true, // the same scan may have told that the tour is complete
      closeWithBackButton: true,
    });
  }

  private offerShiftStart(): void {
    const user = this.users.getCurrent();
    if (this.config.stage.dev.disable.reminders || !user?.permissions?.workTimeTrack || user.timeTrack) return;
    const [next] = this.shifts.getNext();
    if (next?.canBeStarted) this.modal.open();
  }

  private addHeaderEntry(): void {
    const user = this.users.getCurrent();
    if (user?.permissions?.workTimeTrack || user?.timeTrack) this.header.add(this.entry);
    this.stopTicker?.();
    this.updateHeader();
    this.stopTicker = this.hooks.register(this.hooks.HOOK.TICK, () => this.updateHeader(), { foregroundOnly: true });
  }

  private removeHeaderEntry(): void {
    this.header.remove(this.entry);
    this.entry.pill = undefined;
    this.stopTicker?.();
  }

  /** Also keeps the durations new for whoever else shows them. */
  private updateHeader(): void {
    const track = this.users.getCurrent()?.timeTrack;
    track?.updateWorkTimeDuration();
    this.entry.pill = track ? _.hoursWithoutSeconds(track.durationWithoutBreaks) : undefined;
    this.entry.notification = track?.paused ? PAUSED : undefined;
    this.entry.priority = track ? Priority.MEDIUM : Priority.LOW;
  }
}

/** Start-up step. */
export function startWorkTime(): void {
  service(WorkTimeTrackService).init();
}
