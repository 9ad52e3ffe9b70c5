import { clock } from 'phone/testing/clock';
import { AlarmPhone } from 'core/module/alarm/testing/AlarmPhone';

/** So long after the last sound a loop is still heard. */
const PAUSE_MS = 6000;
const CALL_MS = 8000;

/** What the phone's system tells the app. */
export interface Condition {
  /** Percent. */
  readonly battery: { level: number; isPlugged: boolean };
  readonly permissions: { calls: boolean; location: boolean };
}

type Answer<T> = (value: T) => void;
type CallReport = Answer<{ state: 'IDLE' | 'OFFHOOK' }>;

/** What of a phone can be heard and held. */
export class Handset extends AlarmPhone {
  private readonly playedAt = new Map<string, number>();
  private reportCall?: CallReport;
  private calledAt = -Infinity;

  constructor(private readonly condition: Condition) {
    super();
  }

  hasPlayed(sound: string, withinMs = PAUSE_MS): boolean {
    return clock.now() - (this.playedAt.get(sound) ?? -Infinity) <= withinMs;
  }

  /** An alarm is silent while somebody is called, and until its siren has begun. */
  get isCalling(): boolean {
    return clock.now() - this.calledAt <= CALL_MS + PAUSE_MS;
  }

  override facilities(): Record<string, unknown> {
    return {
      ...super.facilities(),
      'cordova.plugins.diagnostic': this.diagnostics(),
      'plugins.phoneCallState': {
        watchState: (report: CallReport) => {
          this.reportCall = report;
          report({ state: 'IDLE' });
        },
      },
    };
  }

  /** Somebody answers, listens, and hangs up. */
  protected override call(number: string): void {
    super.call(number);
    this.calledAt = clock.now();
    this.reportCall?.({ state: 'OFFHOOK' });
    setTimeout(() => this.reportCall?.({ state: 'IDLE' }), CALL_MS);
  }

  protected override play(sound: string): void {
    this.playedAt.set(sound, clock.now());
  }

  private diagnostics(): Record<string, unknown> {
    const { condition } = this;
    const say =
      <T>(read: () => T) =>
      (ok: Answer<T>) =>
        queueMicrotask(() => ok(read()));
    const status = (isGranted: boolean) => (isGranted ? 'GRANTED' : 'DENIED_ONCE');
    const ignore = () => undefined;
    return {
      getCurrentBatteryLevel: say(() => condition.battery.level),
      getPermissionAuthorizationStatus: say(() => status(condition.permissions.calls)),
      getLocationAuthorizationStatus: say(() => status(condition.permissions.location)),
      getLocationMode: say(() => 'high_accuracy'),
      isLocationEnabled: say(() => true),
      isNFCEnabled: say(() => true),
      isRemoteNotificationsEnabled: say(() => true),
      getExternalStorageAuthorizationStatus: say(() => 'GRANTED'),
      registerLocationStateChangeHandler: ignore,
      registerNFCStateChangeHandler: ignore,
      registerPermissionRequestCompleteHandler: ignore,
    };
  }
}
