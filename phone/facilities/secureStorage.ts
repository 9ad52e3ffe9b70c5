/*
 * Gives the app a storage class that keeps texts in the phone's memory, apart for each service.
 * Each operation checks the screen lock anew, so a change of `hasScreenLock` also counts for
 * storages that exist already.
 */
import { answer, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';

/** Protected storage. Android gives it only on a phone with a screen lock. */
export function secureStorage() {
  const state = memory.record('secureStorage', { hasScreenLock: true });
  const refuseWithoutLock = () => {
    if (isAndroid && !state.hasScreenLock) throw new Error('Device is not secure');
  };

  class SecureStorage {
    private readonly prefix: string;

    constructor(ok: Callback<void>, err: Callback, service: string) {
      // Keeps services apart: the key 'pin' of the service 'login' is stored as
      // 'secure/login/pin'. Without a lock the object is still made, and the refusal goes through
      // `answer`.
      this.prefix = `secure/${service}/`;
      answer('cordova.plugins.SecureStorage', ok, err, refuseWithoutLock);
    }

    set(ok: Callback<string>, err: Callback, key: string, value: string): void {
      answer('cordova.plugins.SecureStorage.set', ok, err, async () => {
        refuseWithoutLock();
        await memory.set(this.prefix + key, value);
        // The app is answered with the key, not with the value.
        return key;
      });
    }

    get(ok: Callback<string>, err: Callback, key: string): void {
      answer('cordova.plugins.SecureStorage.get', ok, err, () => this.find(key));
    }

    remove(ok: Callback<string>, err: Callback, key: string): void {
      answer('cordova.plugins.SecureStorage.remove', ok, err, async () => {
        refuseWithoutLock();
        await memory.remove(this.prefix + key);
        return key;
      });
    }

    private async find(key: string): Promise<string> {
      refuseWithoutLock();
      const value = await memory.get(this.prefix + key);
      // A missing key is an error and not an empty answer. A stored empty text is found, as only
      // the type is checked.
      if (typeof value !== 'string') throw new Error(`Key [${key}] not found.`);
      return value;
    }
  }

  place('cordova.plugins.SecureStorage', SecureStorage);
  return {
    get hasScreenLock() {
      return state.hasScreenLock;
    },
    set hasScreenLock(value: boolean) {
      state.hasScreenLock = value;
    },
  };
}
