/*
 * Tells an Android app which version of the services the phone has, from a number in a memory
 * record that the caller can change. The update dialog only leaves the app; the version stays as
 * it is until the caller sets another.
 */
import { answer, type Callback } from 'phone/bridge/calls';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { leaveApp } from 'phone/screen/front';

/** The version of the system's location and map services. */
export function playServices() {
  const state = memory.record('playServices', { versionCode: 240_000_000 });
  if (isAndroid) {
    place('plugins.playServices', {
      getVersion: (ok: Callback<object>, err: Callback) =>
        answer('plugins.playServices.getVersion', ok, err, () => {
          const { versionCode } = state;
          // The name is derived from the code, so the two can't disagree: 240_000_000 / 10_000_000
          // gives '24.00'.
          return { versionCode, versionName: (versionCode / 10_000_000).toFixed(2), lastUpdateTime: 1_700_000_000_000 };
        }),
      showUpdateDialog: (ok: Callback<void>, err: Callback) =>
        answer('plugins.playServices.showUpdateDialog', ok, err, () => void leaveApp('Update Play services')),
    });
  }
  return {
    get versionCode() {
      return state.versionCode;
    },
    set versionCode(value: number) {
      state.versionCode = value;
    },
  };
}
