import { Injectable, NgZone, inject } from '@angular/core';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconPass, type ClockCandidates } from 'core/module/scannable/checkpoint/beacon/BeaconPass';
import { beaconSetup } from 'core/module/scannable/checkpoint/beacon/beaconSetup';
import { UnknownBeacons } from 'core/module/scannable/checkpoint/beacon/UnknownBeacons';
import { syncBeacon } from 'core/module/scannable/checkpoint/beacon/syncBeacon';
import type { Scanner } from 'core/module/scannable/Scanner';
import * as _ from 'core/utils/_';
import { BluetoothAdvertisementService } from 'core/utils/bluetooth/BluetoothAdvertisementService';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { Config } from 'core/utils/config/Config';
import { AlreadyRunning, IsNilException, NotRunning } from 'core/utils/errors/$error';
import { dayjs } from 'core/utils/helpers/dayjs';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { Time } from 'core/utils/time/Time';

interface StartOptions {
  beacons?: readonly Beacon[];
  /** For a tour: its beacons only report that they were passed. */
  isLocal?: boolean;
  /** To set beacons up: nothing counts as passed, and the server is asked about unknown ones. */
  isAdmin?: boolean;
  /** Goes on with what `stashState` has put aside. */
  fromStash?: boolean;
}

interface Lock {
  /** When it was scanned, "22:15:03". */
  scan: string;
  beacon: Beacon;
  /** Last, in ms since 1970. */
  heardAt: number;
}

interface Stash {
  known: Map<string, Beacon>;
  aHistory: BeaconScanner['aHistory'];
  oTimeTrack: ClockCandidates;
  oLocked: Record<string, Lock>;
  bLocal: boolean;
}

const HOLD_TIME_IN_MS = 30_000;
const CLEANUP_INTERVAL = 5000;
const CLEANUP_LOCK = 'beacon';
/** What a supervisor sets up. */
const SET_UP = ['id', 'name', 'description', 'rssiThreshold'] as const;
/** From here on the signal is stronger than the threshold. */
const PASSED_STRENGTH = 4;

/** Decides which beacons the guard has passed. */
@Injectable({ providedIn: 'root' })
export class BeaconScanner implements Scanner<StartOptions> {
  bScanActive = false;
  bLocal = false;
  /** The known beacons in range, by classifier. */
  oList: Record<string, Beacon> = {};
  aList: Beacon[] = [];
  /** Passed ones do not count again until they have been silent for a while. */
  oLocked: Record<string, Lock> = {};
  aHistory: { name?: string; time: string }[] = [];
  /** Which of the passed beacons may start and stop the work time. */
  oTimeTrack: ClockCandidates = {};
  private readonly advertisements = inject(BluetoothAdvertisementService);
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly ngZone = inject(NgZone);
  private readonly passes = inject(BeaconPass);
  private readonly platform = inject(Platform);
  private readonly time = inject(Time);
  private readonly unknown = inject(UnknownBeacons);
  private known = new Map<string, Beacon>();
  private isAdmin = false;
  private stash?: Stash;
  private clean: (() => unknown)[] = [];
  /** Each operation waits here for the one before, but none of them for the next login. */
  private last: Promise<unknown> = Promise.resolve();
  private login = Symbol('login');

  constructor() {
    this.hooks.register(this.hooks.HOOK.RESET_APP, () => {
      this.login = Symbol('login');
      this.stash = undefined;
      this.forget(); // at once: the phone may take its time, and the next user must not scan for this one
      void this.inTurn(() => this.reset());
    });
  }

  getDependencies = (): DependencyGroup[] => beaconSetup();

  notifyUser(beacon: Beacon): void {
    this.passes.notifyUser(beacon);
  }

  startListening(options: StartOptions): Promise<void> {
    return this.inTurn(async () => {
      if (this.config.stage.dev.disable.beacons) return;
      if (options.fromStash) await this.restore();
      else this.begin(options);
      const { BLUETOOTH_NEW_ADVERTISEMENT, BLUETOOTH_ADVERTISEMENT_UPDATED, TICK } = this.hooks.HOOK;
      const hear = (beacon: Beacon) => void this.handleBeacon(beacon);
      this.clean = [
        () => this.advertisements.stopAdvertisementWatcher(),
        this.hooks.register(BLUETOOTH_NEW_ADVERTISEMENT, hear),
        this.hooks.register(BLUETOOTH_ADVERTISEMENT_UPDATED, hear),
        this.hooks.register(TICK, () => this.scheduleCleanup(), { foregroundOnly: true }),
      ];
      this.bScanActive = true;
      // A phone that is not ready yet begins by itself later on.
      await this.advertisements.startAdvertisementWatcher();
    });
  }

  stopListening(): Promise<void> {
    return this.inTurn(() => (this.bScanActive ? this.reset() : Promise.reject(new NotRunning())));
  }

  /**
   * Makes room for another mode; `startListening` with `fromStash` brings everything back. False when nothing was running,
   * which shows only once the phone has done what it was told before.
   */
  stashState(): Promise<boolean> {
    return this.inTurn(async () => {
      if (!this.bScanActive) return false;
      const { known, aHistory, oTimeTrack, oLocked, bLocal } = this;
      const stash = (this.stash = { known, aHistory, oTimeTrack, oLocked, bLocal });
      await this.reset();
      if (this.stash !== stash) throw new NotRunning(); // its user has logged out
      return true;
    });
  }

  /** After a beacon was set up or changed: the running scan goes by it. */
  sync(beacon: Beacon): void {
    const known = this.known.get(beacon.classifier ?? '');
    // Not its signal: the same beacon is a new one when it was lost and is heard again.
    if (known && beacon.registered) Object.assign(known, _.pick(beacon, SET_UP));
  }

  private inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const { login } = this;
    const turn = this.last.then(() => (login === this.login ? work() : Promise.reject<Result>(new NotRunning())));
    this.last = turn.catch(() => undefined);
    return turn;
  }

  private begin({ beacons = [], isLocal, isAdmin }: StartOptions): void {
    if (this.bScanActive) throw new AlreadyRunning();
    this.isAdmin = !!isAdmin;
    this.bLocal = !!isLocal;
    const identifier = ({ serial, mac }: Beacon) => (this.platform.isIOS ? serial : mac);
    this.known = new Map(beacons.flatMap((beacon) => (identifier(beacon) ? [[identifier(beacon)!, beacon]] : [])));
  }

  private async restore(): Promise<void> {
    const { stash } = this;
    if (!stash) throw new IsNilException();
    await this.reset();
    if (this.stash !== stash) throw new IsNilException(); // its user has logged out
    this.stash = undefined;
    Object.assign(this, stash);
    this.cleanup();
  }

  private forget(): void {
    this.bScanActive = this.bLocal = this.isAdmin = false;
    Object.assign(this, { aList: [], oList: {}, aHistory: [], oLocked: {}, oTimeTrack: {}, known: new Map() });
    this.unknown.forget();
  }

  private async reset(): Promise<void> {
    this.forget();
    for (const step of this.clean.splice(0)) {
      try {
        await step();
      } catch (error) {
        this.log.file.info('BLE: Nothing to stop', error);
      }
    }
  }

  /** Many times a second, outside of Angular's zone. */
  private async handleBeacon(heard: Beacon): Promise<void> {
    const { classifier } = heard;
    if (!classifier) return;
    let known = this.known.get(classifier);
    if (!known && this.isAdmin) {
      known = await this.unknown.find(classifier);
      if (known && this.bScanActive && this.isAdmin) this.known.set(classifier, known);
    }
    if (!this.bScanActive || !known) return;
    syncBeacon(known, heard);
    if (!heard.registered) return;

    const isNew = this.oList[classifier] === undefined;
    if (this.oList[classifier] !== heard) {
      this.oList[classifier] = heard;
      this.aList = Object.values(this.oList);
    }
    if (heard.id === undefined) return;
    if (isNew) this.ngZone.run(() => this.hooks.execute(this.hooks.HOOK.BEACON_ADDED));
    if (this.isStillLocked(classifier, heard)) return;
    if (_.isDefined(heard.rssiThreshold) && (heard.relativeStrength ?? 0) < PASSED_STRENGTH) return;
    // A tour is told of each advertisement, and knows itself which one is news.
    if (this.bLocal) this.pushBeacon(classifier, heard);
    else this.ngZone.run(() => this.pushBeacon(classifier, heard));
  }

  /** Renews the lock. One whose beacon was silent for long enough is over, also when nobody was there to clean up. */
  private isStillLocked(classifier: string, beacon: Beacon): boolean {
    const lock = this.oLocked[classifier];
    if (!lock) return false;
    const now = Date.now();
    if (now - lock.heardAt > HOLD_TIME_IN_MS) {
      delete this.oLocked[classifier];
      return false;
    }
    Object.assign(lock, { heardAt: now, beacon });
    return true;
  }

  private pushBeacon(classifier: string, beacon: Beacon): void {
    if (this.isAdmin) return;
    this.hooks.execute(this.hooks.HOOK.BEACON_SCAN, beacon);
    if (this.bLocal) return;
    this.log.file.info(`Beacon scanned ${classifier}`);
    this.oLocked[classifier] = { scan: timeOf(Date.now()), beacon, heardAt: Date.now() };
    this.passes.report(beacon);
    // The scan has told the server that it is there again.
    for (const one of [beacon, this.known.get(classifier)]) if (one) one.markedForReplacement = undefined;
    this.oTimeTrack = this.passes.clockCandidates(Object.values(this.oLocked).map((lock) => lock.beacon));
    this.aHistory.push({ name: beacon.name, time: timeOf(beacon.timestamp) });
  }

  private scheduleCleanup(): void {
    if (!this.time.tempLock(CLEANUP_LOCK, CLEANUP_INTERVAL)) setTimeout(() => this.cleanup(), CLEANUP_INTERVAL);
  }

  private cleanup(): void {
    const isSilent = (heardAt: number) => Date.now() - heardAt > HOLD_TIME_IN_MS;
    for (const [classifier, { heardAt }] of Object.entries(this.oLocked)) {
      if (isSilent(heardAt)) delete this.oLocked[classifier];
    }
    this.oTimeTrack = this.passes.clockCandidates(Object.values(this.oLocked).map((lock) => lock.beacon));
    for (const [classifier, { timestamp }] of Object.entries(this.oList)) {
      if (!isSilent(Number(timestamp))) continue;
      delete this.oList[classifier];
      this.aList = Object.values(this.oList);
      this.hooks.execute(this.hooks.HOOK.BEACON_REMOVED);
    }
  }
}

function timeOf(moment: number | string | undefined): string {
  return dayjs(moment).format('HH:mm:ss');
}
