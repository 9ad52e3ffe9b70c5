import { isoDate } from 'core/utils/helpers/dates';
import { Model } from 'core/utils/model/Model';

/** A span of time that runs until it has an end. */
export abstract class TimeTrack extends Model {
  /** The server's; not set for a span that was started on this phone. */
  id?: number;
  start = isoDate();
  end?: string;
  /** In ms, as of the last `update`. */
  duration?: number;
  /** It began on another day than it ended. */
  daySwitch?: boolean;

  stop(): void {
    this.end = isoDate();
    this.update();
  }

  update(): void {
    const start = new Date(this.start);
    const end = this.end ? new Date(this.end) : new Date();
    this.duration = Math.abs(end.getTime() - start.getTime());
    this.daySwitch = start.getDate() !== end.getDate();
  }

  protected override setup(): void {
    this.start ??= isoDate();
    if (this.end) this.update();
  }
}
