/*
 * Plays a phone inside the test's page: network, battery, permissions and sleep, and the app that
 * runs under them. Each start ties the page's listeners to a new signal, and kill aborts it and
 * clears timers and sleep. News of the device passes through the awake gate, so it waits while the
 * app sleeps.
 */
import { later } from 'phone/bridge/browser';
import { awake } from 'phone/bridge/page';
import { place } from 'phone/bridge/place';
import { clock } from 'phone/testing/clock';
import { pickUpPhone } from 'core/utils/testing/fakePhone';
import { type Condition, Handset } from 'tests/randomShifts/Handset';
import { LoneApp } from 'tests/randomShifts/LoneApp';
import { ShiftPhone } from 'tests/randomShifts/ShiftPhone';

/** A phone for lone workers. What ran on it ends with the app: listeners, timers, sounds. */
export class LonePhone extends ShiftPhone implements Condition {
  /**
   * With declare no field is emitted, so a value that start has set during the base constructor
   * cannot be reset to undefined afterwards.
   */
  declare app: LoneApp;
  declare handset: Handset;
  readonly battery = { level: 100, isPlugged: false };
  readonly permissions = { calls: true, location: true };
  declare private power: AbortController;

  protected override start(): LoneApp {
    this.connect();
    this.noteNetwork();
    this.handset = new Handset(this);
    pickUpPhone('android', this.handset.facilities());
    this.power = new AbortController();
    // This has to come before the app is made, or listeners added in its constructor would outlive
    // kill.
    listenWhileOn(this.power.signal);
    return new LoneApp(this);
  }

  override kill(): void {
    super.kill();
    this.power.abort();
    clock.forgetTimers();
    awake.reset();
  }

  get isOff(): boolean {
    return this.app.gone.aborted;
  }

  get isAsleep(): boolean {
    return !awake.isFree;
  }

  /** To save power the system gives the app no time. Whatever comes for it has to wait. */
  fallAsleep(): void {
    awake.close();
  }

  /** All that has waited comes at once. */
  async wakeUp(): Promise<void> {
    awake.open();
    while (!awake.isFree) await new Promise<void>(later);
  }

  /** The phone notices it, or goes on believing what it believed. */
  setNetwork(isOnline: boolean, isNoticed: boolean): void {
    this.isOnline = isOnline;
    // Unnoticed, navigator.connection keeps its old type and no event is sent, until the next
    // noticed change or start.
    if (!isNoticed) return;
    this.noteNetwork();
    this.tell(document, new Event(isOnline ? 'online' : 'offline'));
  }

  setBattery(change: Partial<Condition['battery']>): void {
    Object.assign(this.battery, change);
    // The event carries a copy of the values, so one that has waited tells the level of its own
    // time.
    this.tell(window, Object.assign(new Event('batterystatus'), this.battery));
  }

  private noteNetwork(): void {
    place('navigator.connection', { type: this.isOnline ? 'wifi' : 'none' });
  }

  private tell(target: EventTarget, news: Event): void {
    awake.pass(() => target.dispatchEvent(news));
  }
}

type Listen = (type: string, listener: EventListener, options?: AddEventListenerOptions | boolean) => void;

/**
 * Bound once, before anything is replaced. If a second start wrapped the wrapper of the first, the
 * old aborted signal would win and no listener would be added.
 */
const TARGETS = [document, window, document.body].map((target: EventTarget) => ({
  target,
  listen: target.addEventListener.bind(target),
}));

function listenWhileOn(signal: AbortSignal): void {
  for (const { target, listen } of TARGETS) {
    // A boolean stands for capture: true becomes { capture: true, signal }. A signal of the
    // caller's own is replaced.
    const listenFor: Listen = (type, listener, options) =>
      listen(type, listener, { ...(typeof options === 'object' ? options : { capture: options }), signal });
    Object.assign(target, { addEventListener: listenFor });
  }
}
