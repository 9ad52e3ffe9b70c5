import { clock } from 'phone/testing/clock';
import { AlarmPhone } from 'core/module/alarm/testing/AlarmPhone';
import { pickUpPhone } from 'core/utils/testing/fakePhone';
import { LoneApp } from 'tests/randomShifts/LoneApp';
import { ShiftPhone } from 'tests/randomShifts/ShiftPhone';

/** So long after the last sound a loop is still heard. */
const PAUSE_MS = 6000;

/** What of a phone can be heard and held. */
class Handset extends AlarmPhone {
  private readonly playedAt = new Map<string, number>();

  hasPlayed(sound: string, withinMs = PAUSE_MS): boolean {
    return clock.now() - (this.playedAt.get(sound) ?? -Infinity) <= withinMs;
  }

  protected override play(sound: string): void {
    this.playedAt.set(sound, clock.now());
  }
}

/** A phone for lone workers. What ran on it ends with the app: listeners, timers, sounds. */
export class LonePhone extends ShiftPhone {
  declare app: LoneApp;
  declare handset: Handset;
  declare private power: AbortController;

  protected override start(): LoneApp {
    this.connect();
    this.handset = new Handset();
    pickUpPhone('android', this.handset.facilities());
    this.power = new AbortController();
    listenWhileOn(this.power.signal);
    return new LoneApp(this);
  }

  override kill(): void {
    super.kill();
    this.power.abort();
    clock.forgetTimers();
  }

  /** The phone notices it, or finds out for itself. */
  setNetwork(isOnline: boolean, isNoticed: boolean): void {
    this.isOnline = isOnline;
    if (isNoticed) document.dispatchEvent(new Event(isOnline ? 'online' : 'offline'));
  }
}

type Listen = (type: string, listener: EventListener, options?: AddEventListenerOptions | boolean) => void;

const TARGETS = [document, window, document.body].map((target: EventTarget) => ({
  target,
  listen: target.addEventListener.bind(target),
}));

function listenWhileOn(signal: AbortSignal): void {
  for (const { target, listen } of TARGETS) {
    const listenFor: Listen = (type, listener, options) =>
      listen(type, listener, { ...(typeof options === 'object' ? options : { capture: options }), signal });
    Object.assign(target, { addEventListener: listenFor });
  }
}
