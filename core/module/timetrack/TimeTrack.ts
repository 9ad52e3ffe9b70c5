import { isoDate } from 'core/utils/helpers/dates';
import { dayjs } from 'core/utils/helpers/dayjs';
import { Model } from 'core/utils/model/Model';

/** A span of time that runs until it has an end. */
export abstract class TimeTrack extends Model {
  /** The server's; not set for a span that was started on this phone. */
  id?: number;
  start = isoDate();
  end?: string;
  /** In ms, as of the last `update`. */
  duration?: number;
  /** It began on another day than it ended, on the user's clock. */
  daySwitch?: boolean;

  stop(): void {
    this.end = isoDate();
    this.update();
  }

  update(): void {
    const start = dayjs.utc(this.start);
    const end = dayjs.utc(this.end ?? undefined);
    this.duration = Math.abs(end.diff(start));
    this.daySwitch = start.local().date() !== end.local().date();
  }

  protected override setup(): void {
    this.start ??= isoDate();
    if (this.end) this.update();
  }
}
