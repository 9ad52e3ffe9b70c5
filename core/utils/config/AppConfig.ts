import type { StageValues } from 'core/utils/config/StageConfig';

/** What belongs to the deployment; the build writes it in. Unit tests run without. */
declare const QLM_SETTINGS: {
  api?: string;
  productionHost?: string;
  googleApiKey?: string;
  minBaseVersion?: string;
  updateUrl?: string;
  packageUpdateUrl?: string;
  signedPackageUpdateUrl?: string;
  /** Client ids, separated by commas. */
  updateTestClients?: string;
  downloadPage?: string;
  androidStoreUrl?: string;
  iosStoreUrl?: string;
  statusPageUrl?: string;
  makerName?: string;
  makerSince?: string;
  homePage?: string;
  supportAddress?: string;
  branch?: string;
  buildTime?: number;
};
declare const QLM_PRODUCTION: boolean;

const settings: typeof QLM_SETTINGS = typeof QLM_SETTINGS === 'undefined' ? {} : QLM_SETTINGS;
/** Without a server of its own the app talks to the one that serves its page, with its updates and status page. */
const ownServer = (folder: string): string | undefined =>
  settings.api ? undefined : new URL(folder, document.baseURI).href;
/** Developer functions are off unless this is known to be a development build. */
const isDevelopment = typeof QLM_PRODUCTION !== 'undefined' && !QLM_PRODUCTION;

/** The values of this build; they take the place of the defaults in `StageConfig`. */
export const AppConfig = {
  debug: isDevelopment,
  api: settings.api ?? ownServer('api/'),
  productionHost: settings.productionHost,
  googleApiKey: settings.googleApiKey,
  minBaseVersion: settings.minBaseVersion ?? '9.8.0',
  statusPageUrl: settings.statusPageUrl ?? ownServer('status'),
  maker: {
    name: settings.makerName ?? 'Example GmbH',
    since: settings.makerSince ?? '2014',
    homePage: settings.homePage ?? 'https://www.example.com',
    supportAddress: settings.supportAddress ?? 'support@example.com',
  },
  update: { url: settings.updateUrl ?? ownServer('update/auto-update/') },
  android: {
    update: {
      url: settings.packageUpdateUrl ?? ownServer('update/apk-update/'),
      signed: { url: settings.signedPackageUpdateUrl },
      testClients: settings.updateTestClients?.split(',').map(Number),
      downloadPage: settings.downloadPage,
    },
    store: { url: settings.androidStoreUrl },
  },
  ios: { store: { url: settings.iosStoreUrl } },
  dev: {
    teams: { allowSpam: isDevelopment },
    enable: { tagList: false, consoleLog: isDevelopment, styleGuide: false },
    git: { branch: settings.branch, timestamp: settings.buildTime },
  },
} satisfies StageValues;
