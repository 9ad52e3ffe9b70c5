import { Injectable, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BluetoothLEPlugin, type ScanReport } from 'core/utils/bluetooth/BluetoothLEPlugin';
import { estimateStrength } from 'core/utils/bluetooth/estimateStrength';
import { readBatteryLevel, readName } from 'core/utils/bluetooth/readAdvertisement';
import { Config } from 'core/utils/config/Config';
import { PlatformNotSupported } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { Platform } from 'core/utils/platform/Platform';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { tellUntilAnswered } from 'core/utils/plugin/untilAnswered';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';

const PATIENCE_MS = 5000;
/** Each further try has twice as long: a slow phone that had to begin anew every time would never be done. */
const LONGEST_PATIENCE_MS = 60_000;
const RESTART_PAUSE_MS = 1000;
const MAX_COLLECTION_TIME_IN_MS = 10_000;
const MAX_ADVERTISEMENT_AGE_IN_MS = 10_000;
const CLEANUP_INTERVAL = 3000;
const MOCK_INTERVAL_MS = 2000;

/**
 * Hears the beacons around the phone, whoever they belong to, and smooths their signals. The records are shared: whoever
 * hears of one gets the same that the screens show. Reports, and the hooks that follow, come outside of Angular's zone.
 */
@Injectable({ providedIn: 'root' })
export class BluetoothAdvertisementService {
  /** By address, heard in the last ten seconds. */
  readonly oAdvertisement: Record<string, Beacon> = {};
  watchingAdvertisement = false;
  private readonly config = inject(Config);
  private readonly diagnostics = inject(DiagnosticService);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly plugin = inject(BluetoothLEPlugin);
  private readonly status = inject(HardwareStatus);
  private readonly time = inject(Time);
  /** Not empty for as long as somebody wants to hear beacons. */
  private clean: (() => void)[] = [];
  private mocks?: ReturnType<typeof setInterval>;
  /** The latest start; one that finds another here, or none, was overtaken. */
  private scan?: symbol;

  /** Rejects when Bluetooth is not ready; the watcher begins by itself when it is. */
  startAdvertisementWatcher(): Promise<void> {
    const { TICK, BLUETOOTH_LE_ENABLED, BLUETOOTH_LE_DISABLED, APP_RESUMED, APP_PAUSED } = this.hooks.HOOK;
    const start = () => void this.startWatcher().catch(() => undefined); // the next chance comes by itself
    const stop = () => void this.stopWatcher().catch(() => undefined); // it had not begun
    this.forget();
    this.clean = [
      this.hooks.register(TICK, () => this.scheduleSweep(), { foregroundOnly: true }),
      this.hooks.register(BLUETOOTH_LE_ENABLED, start),
      this.hooks.register(BLUETOOTH_LE_DISABLED, stop),
      this.hooks.register(APP_RESUMED, start),
      this.hooks.register(APP_PAUSED, stop),
    ];
    return this.startWatcher();
  }

  async stopAdvertisementWatcher(): Promise<void> {
    this.log.file.info('BLE: Stopping');
    this.forget();
    await this.stopWatcher();
    this.log.file.info('BLE: Stopped');
  }

  /** Helps a phone whose Bluetooth has gone deaf. False when the watcher was stopped meanwhile, and stays so. */
  async restartAdvertisementWatcher(): Promise<boolean> {
    this.forgetAdvertisements();
    await this.stopWatcher().catch(() => undefined); // none was running
    await this.time.delay(RESTART_PAUSE_MS);
    if (!this.clean.length) return false;
    await this.startWatcher();
    return true;
  }

  private forget(): void {
    for (const step of this.clean.splice(0)) step();
    this.forgetAdvertisements();
  }

  private forgetAdvertisements(): void {
    for (const address of Object.keys(this.oAdvertisement)) delete this.oAdvertisement[address];
  }

  private async startWatcher(patienceMs = PATIENCE_MS): Promise<void> {
    if (this.platform.isBrowser) return this.feedMocks();
    if (!this.status.bluetoothLE.ready) throw 'Not enabled';
    if (!this.status.view.active) throw 'In the background';
    if (this.watchingAdvertisement) throw 'Scan in progress';
    const scan = (this.scan = Symbol('scan'));
    const isOvertaken = () => this.scan !== scan;
    const startAgain = () =>
      void this.startWatcher(Math.min(2 * patienceMs, LONGEST_PATIENCE_MS)).catch(() => undefined); // nobody waits for it
    let isSilent = false;
    try {
      if (!(await this.diagnostics.hasBluetoothLESupport())) throw new PlatformNotSupported();
      this.log.file.info('BLE: Initializing');
      const initialized = this.plugin.initialize();
      await Promise.race([initialized, this.waitFor(this.plugin.isInitialized, patienceMs)]).catch((error) => {
        // Android has nothing to ask while Bluetooth is on.
        if (error !== NO_ANSWER || this.platform.isAndroid) throw error;
        // The user of an iPhone may still read its question. One is enough, and his answer begins anew.
        initialized.then(() => isOvertaken() || startAgain()).catch(() => undefined);
        throw 'Not initialized';
      });
      if (isOvertaken()) return;
      this.watchingAdvertisement = true;
      this.log.file.info('BLE: Starting');
      // Mostly none runs. One that the phone has not ended is in the way of the next.
      await this.plugin.stopScan().catch((error: unknown) => (isSilent = error === NO_ANSWER));
      if (isOvertaken()) return;
      const failure = this.plugin.startScan((report) => this.onAdvertisement(report));
      await Promise.race([failure, this.waitFor(this.plugin.isScanning, patienceMs)]);
      this.log.file.info('BLE: Started');
    } catch (error) {
      if (isOvertaken()) return;
      this.watchingAdvertisement = false;
      this.log.file.info('BLE: Start error', error);
      if (isSilent || error === NO_ANSWER) startAgain();
    }
  }

  /** Initialising and starting have no other answer than that it is done. */
  private waitFor(isDone: () => Promise<boolean>, limitMs: number): Promise<void> {
    const condition = () => isDone().catch(() => false);
    return this.time.wait(condition, limitMs).catch(() => Promise.reject(NO_ANSWER));
  }

  private async stopWatcher(): Promise<void> {
    this.scan = undefined;
    this.watchingAdvertisement = false;
    clearInterval(this.mocks);
    await tellUntilAnswered(this.plugin.stopScan, () => !this.scan);
  }

  private onAdvertisement({ address, name, rssi, advertisement }: ScanReport): void {
    if (!address) return;
    const timestamp = Date.now();
    const batteryLevel = readBatteryLevel(advertisement);
    const known = this.oAdvertisement[address];
    const { BLUETOOTH_NEW_ADVERTISEMENT, BLUETOOTH_ADVERTISEMENT_UPDATED } = this.hooks.HOOK;
    if (!known) {
      const { deviceName, serial } = readName(name);
      const beacon = new Beacon({
        // An iPhone hides the address.
        classifier: this.platform.isIOS ? serial : address,
        mac: this.platform.isIOS ? undefined : address,
        serial,
        deviceName,
        timestamp,
        discoveryTimestamp: timestamp,
        rssi,
        rssiHistory: [{ timestamp, rssi }],
        batteryLevel,
      });
      this.oAdvertisement[address] = beacon;
      this.hooks.execute(BLUETOOTH_NEW_ADVERTISEMENT, beacon);
      return;
    }
    Object.assign(known, { rssi, timestamp }, name && readName(name), batteryLevel !== undefined && { batteryLevel });
    const readings = (known.rssiHistory ??= []);
    readings.push({ timestamp, rssi });
    // In place: many beacons advertise ten times a second. Also what lies in the future goes, after a change of the clock.
    while (Math.abs(timestamp - readings[0].timestamp) >= MAX_COLLECTION_TIME_IN_MS) readings.shift();
    estimateStrength(known);
    this.hooks.execute(BLUETOOTH_ADVERTISEMENT_UPDATED, known);
  }

  private scheduleSweep(): void {
    if (!this.time.tempLock('BlueUp', CLEANUP_INTERVAL)) {
      setTimeout(() => this.filterOutOldAdvertisement(), CLEANUP_INTERVAL);
    }
  }

  private filterOutOldAdvertisement(): void {
    const now = Date.now();
    for (const [address, beacon] of Object.entries(this.oAdvertisement)) {
      if (now - Number(beacon.timestamp) <= MAX_ADVERTISEMENT_AGE_IN_MS) continue;
      beacon.lostTimestamp = now;
      this.hooks.execute(this.hooks.HOOK.BLUETOOTH_ADVERTISEMENT_REMOVED, beacon);
      delete this.oAdvertisement[address];
    }
  }

  /** A desktop browser hears what the developer has written into the configuration. */
  private feedMocks(): void {
    this.watchingAdvertisement = true;
    const mocks = this.config.stage.dev.mock.beacons?.map((beacon) => ({ ...beacon }));
    if (!mocks) return;
    this.log.debug('Adding mock beacons');
    clearInterval(this.mocks);
    this.mocks = setInterval(() => {
      for (const mock of mocks) {
        mock.rssi++;
        this.onAdvertisement(mock);
      }
    }, MOCK_INTERVAL_MS);
  }
}
