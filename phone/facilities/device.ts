import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { isIOS } from 'phone/bridge/platform';

const ANDROID = {
  manufacturer: 'Core',
  model: 'Core-X4',
  platform: 'Android',
  version: '14',
  cordova: '15.1.0',
  serial: 'QX4-0017',
};
const IPHONE = {
  manufacturer: 'Apple',
  model: 'iPhone14,5',
  platform: 'iOS',
  version: '17.4',
  cordova: '8.0.0',
  serial: 'unknown',
};

const USER_AGENT = isIOS
  ? 'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148'
  : 'Mozilla/5.0 (Linux; Android 14; Core-X4; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/120.0 Mobile Safari/537.36';

/** What the phone tells about itself. Its id is made once and stays until the phone is erased. */
export function device() {
  const identity = memory.record('device', { uuid: '' });
  Object.defineProperty(navigator, 'userAgent', { get: () => USER_AGENT, configurable: true });
  const information = {
    ...(isIOS ? IPHONE : ANDROID),
    isVirtual: false,
    get uuid() {
      return isIOS ? identity.uuid.toUpperCase() : identity.uuid.replaceAll('-', '').slice(0, 16);
    },
  };
  place('device', information);
  memory.onLoad(() => (identity.uuid ||= crypto.randomUUID()));
  return information;
}
