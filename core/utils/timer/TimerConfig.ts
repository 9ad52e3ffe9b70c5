import * as _ from 'core/utils/_';
import { Instant } from 'core/utils/helpers/dates';
import { dayjs } from 'core/utils/helpers/dayjs';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { TimerSnapshot } from 'core/utils/timer/TimerSnapshot';

/** Called once when the remaining seconds fall below the number that is its key. */
export type Thresholds = Record<number, (snapshot: TimerSnapshot) => unknown>;

export interface TimerCallbacks {
  started?: (config: TimerConfig) => unknown;
  ended?: (config: TimerConfig) => unknown;
  /** Before the start. */
  starts?: { in?: Thresholds };
  /** Before the end. */
  ends?: { in?: Thresholds };
}

interface Countdown {
  /** From now; written anew at every pass. */
  sec: number;
  /** From the config's reference, as it was given. */
  reference: number;
}

interface TimerParameters {
  path?: string;
  reference?: Instant;
  start?: { sec?: number };
  end?: { sec?: number };
  callback?: TimerCallbacks;
}

/** A window of time: seconds until its start and its end, counted from a reference. */
export class TimerConfig extends Model {
  /** One name, or a group and a name: "NATIVE_TIMER.ping". */
  path = _.randomString(8);
  /** Milliseconds since 1970; now when nothing is given. */
  reference!: number;
  readonly start: Countdown = { sec: 0, reference: 0 };
  readonly end: Countdown = { sec: 0, reference: 0 };
  callback: TimerCallbacks = {};
  /** Shares `start` and `end`, so that it always shows the seconds of the last pass. */
  readonly snapshot = new TimerSnapshot();

  constructor(parameters?: TimerParameters, serialized?: boolean) {
    super(SerializerMapping.TimerConfig);
    this.construct(parameters, serialized);
  }

  protected override setup({ reference }: TimerParameters = {}): void {
    // A caller hands on what he was given, which may be nothing.
    this.path ||= _.randomString(8);
    this.callback ??= {};
    this.reference = dayjs.utc(reference ?? undefined).valueOf();
    this.start.reference = this.start.sec ||= 0;
    this.end.reference = this.end.sec ||= 0;
    this.snapshot.start = this.start;
    this.snapshot.end = this.end;
  }
}
