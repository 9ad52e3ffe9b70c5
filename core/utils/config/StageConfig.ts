import { Model } from 'core/utils/model/Model';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A part of the tree: what it lacks keeps its default. */
export type StageValues<T = StageConfig> = {
  [K in keyof T]?: T[K] extends unknown[] | undefined
    ? T[K]
    : T[K] extends object | undefined
      ? StageValues<T[K]>
      : T[K];
};

/** A key that exists without a value. */
const unset = <T>(): T | undefined => undefined;

interface MockedBeacon {
  address: string;
  name: string;
  rssi: number;
}

/** Every configurable value of the app, with its default. Times are in milliseconds unless the name says otherwise. */
export class StageConfig extends Model {
  /** Developer mode. */
  debug = false;
  /** Base of the server's REST API, ending in a slash. */
  api?: string;
  /** Of the server that customers work with: there only admin devices keep the developer mode. */
  productionHost?: string;
  httpTimeout = 90_000;
  /** Of the first, second and third attempt. */
  httpTieredTimeout = [35_000, 60_000, 90_000];
  /** Between two passes of the offline queue. */
  resyncTime = 5000;
  googleApiKey?: string;
  cleanupLogAfterHours = 120;
  minBaseVersion = '8.1.0';
  /** In seconds. */
  killAfterIdleTime = 900;
  /** Tells whether the server is being worked on. */
  statusPageUrl?: string;
  /** Who made the app, and where its users find help. */
  maker = {
    name: unset<string>(),
    /** The first year of the copyright. */
    since: unset<string>(),
    homePage: unset<string>(),
    supportAddress: unset<string>(),
  };
  session = { persist: true, safeguard: true };
  update = { url: unset<string>(), automatic: true };
  android = {
    update: {
      url: unset<string>(),
      signed: { url: unset<string>() },
      /** Ids of the clients whose phones must have a newer installation package than others. */
      testClients: [] as number[],
      downloadPage: unset<string>(),
    },
    store: { url: unset<string>() },
  };
  ios = { store: { url: unset<string>() } };

  dev = {
    changedOnLogin: unset<boolean>(),
    update: { url: unset<string>(), immediateReload: false },
    database: {
      cleanStart: false,
      printLogQueries: false,
      printRequestQueries: false,
      printSessionQueries: false,
      trimLog: true,
    },
    remoteLog: { enabled: false, types: ['debug', 'log', 'info', 'warn', 'error'] },
    enable: { tagList: false, consoleLog: false, styleGuide: false, watcher: false },
    disable: {
      sound: false,
      volumeControl: false,
      beacons: false,
      polling: false,
      memoNotification: false,
      geoFences: false,
      vibration: false,
      debugMenu: false,
      dbLog: false,
      intervalSync: false,
      transitions: false,
      reminders: false,
    },
    teams: { enabled: true, allowSpam: false },
    git: { branch: unset<string>(), timestamp: unset<number>() },
    location: {
      debug: false,
      disabled: false,
      sound: false,
      flags: { trackCases: unset<boolean>(), trackUser: unset<boolean>() },
      mock: { path: false, radius: false },
    },
    mock: {
      language: unset<string>(),
      beacons: unset<MockedBeacon[]>(),
      flags: { formsModule: unset<boolean>(), casesModule: unset<boolean>(), rosterModule: unset<boolean>() },
      alarm: {
        warningInSec: unset<number>(),
        timeAlarmInSec: unset<number>(),
        technicalAlarm: unset<boolean>(),
        phone: unset<string>(),
        button: unset<boolean>(),
        requiresConfirmation: unset<boolean>(),
      },
      device: {
        uuid: unset<string>(),
        imei: unset<string>(),
        model: unset<string>(),
        manufacturer: unset<string>(),
        overwriteOnDevice: false,
      },
      version: { app: unset<string>(), base: unset<string>(), overwriteOnDevice: false },
      user: { name: unset<string>(), pass: unset<string>() },
    },
    http: {
      url: { injects: unset<string>(), delay: unset<string>(), reject: unset<string>(), timeout: unset<string>() },
      emulate: { delayInMs: unset<number>(), offlineOnly: unset<boolean>() },
    },
    autofill: { feedback: false, beaconInfo: false, tourAbort: false },
  };

  constructor(values?: StageValues, serialized?: boolean) {
    super(SerializerMapping.StageConfig);
    this.construct(values, serialized);
  }

  protected override setup(): void {
    if (!this.debug || !service(Platform).isDevice) return;
    // Inside the Android emulator the developer's machine has an address of its own.
    this.api = this.api?.replace(/^http:\/\/127\.0\.0\.1/, 'http://10.0.2.2');
  }
}
