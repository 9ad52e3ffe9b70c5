// What belongs to a deployment and never stands in the source: read from the environment when the app is built.
// Without any, the app talks to the development server that serves it.
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';

const env = process.env;

function gitBranch() {
  try {
    return execFileSync('git', ['rev-parse', '--abbrev-ref', 'HEAD'], { encoding: 'utf8', stdio: 'pipe' }).trim();
  } catch {
    return undefined; // built outside a checkout
  }
}

export const version = JSON.parse(readFileSync('package.json', 'utf8')).version;

/** For the build of the signed installation package: its phones look at another address for newer packages. */
export const isSigned = env.QLM_SIGNED === 'true';

/** Names are written right behind it. */
const folder = (address) => address?.replace(/\/*$/, '/');

export const settings = {
  api: folder(env.QLM_API),
  productionHost: env.QLM_PRODUCTION_HOST ?? (env.QLM_API && new URL(env.QLM_API).hostname),
  googleApiKey: env.QLM_MAPS_KEY,
  minBaseVersion: env.QLM_MIN_BASE_VERSION,
  updateUrl: folder(env.QLM_UPDATE_URL),
  packageUpdateUrl: folder(env.QLM_PACKAGE_UPDATE_URL),
  signedPackageUpdateUrl: folder(env.QLM_SIGNED_PACKAGE_UPDATE_URL),
  updateTestClients: env.QLM_UPDATE_TEST_CLIENTS,
  downloadPage: env.QLM_DOWNLOAD_PAGE,
  androidStoreUrl: env.QLM_ANDROID_STORE_URL,
  iosStoreUrl: env.QLM_IOS_STORE_URL,
  statusPageUrl: env.QLM_STATUS_PAGE_URL,
  makerName: env.QLM_MAKER_NAME,
  makerSince: env.QLM_MAKER_SINCE,
  homePage: env.QLM_HOME_PAGE,
  supportAddress: env.QLM_SUPPORT_ADDRESS,
  branch: gitBranch(),
  buildTime: Date.now(),
};

/** What the app's texts quote. `QLM_SUPPORT_NUMBER_FR` is for French alone, `QLM_SUPPORT_NUMBER` for the others. */
function textsFor(language) {
  const setting = (name) => env[`${name}_${language.toUpperCase()}`] ?? env[name];
  return {
    supportNumber: setting('QLM_SUPPORT_NUMBER'),
    privacyPage: setting('QLM_PRIVACY_PAGE'),
    downloadPage: setting('QLM_DOWNLOAD_PAGE'),
    soundSites: setting('QLM_SOUND_SITES'),
  };
}

export const texts = Object.fromEntries(['de', 'en', 'fr', 'pl'].map((language) => [language, textsFor(language)]));

/** Hosts of the pictures and maps that the app may show, separated by blanks. */
const imageHosts = env.QLM_IMAGE_HOSTS ?? '';

export const contentSecurityPolicy = [
  "default-src * data: blob: gap: file: 'unsafe-inline'",
  `img-src 'self' data: blob: app: file: ${imageHosts}`.trim(),
  "style-src 'self' 'unsafe-inline' file:",
  "script-src 'self' 'wasm-unsafe-eval' file: blob:",
].join('; ');
