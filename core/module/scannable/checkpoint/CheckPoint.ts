import { Scannable } from 'core/module/scannable/Scannable';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { User } from 'core/module/user/User';

/** The site of a checkpoint, or the customer of a site. */
export interface Place {
  id?: number;
  name?: string;
  parent?: Place;
  /** Of a site: what is sent with the position. */
  caseLocationTrack?: { scan?: boolean };
}

/** Whether a scan starts or stops a clock. */
interface ClockSwitch {
  start?: boolean;
  stop?: boolean;
}

/** Base of whatever proves that a guard was at a place. */
export abstract class CheckPoint extends Scannable {
  /** In the list of the user's beacons only whether there are any. */
  jobs?: TaskBucket | true;
  /** The last position was inside; for geofences. */
  withinRange?: boolean;
  hasTimeTracking?: boolean;
  /** It was reported as not available. The server adds the user. */
  markedForReplacement?: { user?: User; created?: string; remarks?: string };
  parent?: Place;
  functions: { logout?: boolean } = { logout: false };
  zoneTimeTrack: ClockSwitch = { start: false, stop: false };
  workTimeTrack: ClockSwitch = { start: false, stop: false };
  /** Scans are sent with the position. */
  trackLocation?: boolean;

  protected override setup(): void {
    const clocks = [this.workTimeTrack, this.zoneTimeTrack];
    this.hasTimeTracking = clocks.some(({ start, stop }) => !!start || !!stop);
  }
}
