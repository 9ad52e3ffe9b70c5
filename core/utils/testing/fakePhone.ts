import { set, unset } from 'es-toolkit/compat';

const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X)';

let paths: string[] = [];

/** Turns the page of a unit test into a phone with these facilities, each at its path. Call it before any service. */
export function pickUpPhone(kind: 'android' | 'ios', facilities: Record<string, unknown> = {}): void {
  window.cordova = {};
  if (kind === 'ios') Object.defineProperty(navigator, 'userAgent', { value: IPHONE, configurable: true });
  for (const [path, facility] of Object.entries(facilities)) set(window, path, facility);
  paths = Object.keys(facilities);
}

export function phoneIsReady(): void {
  document.dispatchEvent(new Event('deviceready'));
}

/** For `afterEach`: the tests of one worker share the page. */
export function putPhoneAway(): void {
  for (const path of paths) unset(window, path);
  delete window.cordova;
  Reflect.deleteProperty(navigator, 'userAgent');
}
