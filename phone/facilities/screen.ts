import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { leaveApp, returnToApp } from 'phone/screen/front';

/** The display. A phone puts the app to the background when it goes dark. */
export function screen() {
  let isOn = true;
  let listener: Callback<boolean>;

  function turn(toOn: boolean): void {
    if (isOn === toOn) return;
    isOn = toOn;
    tell(listener, isOn);
    if (isOn) returnToApp();
    else leaveApp('The screen is off');
  }

  if (isAndroid) {
    place('plugins.screenStatus', {
      subscribe: (callback: Callback<boolean>, ok: Callback<void>, err: Callback) =>
        answer('plugins.screenStatus.subscribe', ok, err, () => {
          listener = callback;
        }),
      unsubscribe: (ok: Callback<void>, err: Callback) =>
        answer('plugins.screenStatus.unsubscribe', ok, err, () => {
          listener = undefined;
        }),
    });
    place('screenLocker', {
      unlock: (ok: Callback<void>, err: Callback) => answer('screenLocker.unlock', ok, err, () => turn(true)),
      // Only lets go of the screen: the phone goes dark by its own time-out.
      lock: (ok: Callback<void>, err: Callback) => answer('screenLocker.lock', ok, err, () => undefined),
    });
  }
  return {
    get isOn() {
      return isOn;
    },
    on: () => turn(true),
    off: () => turn(false),
  };
}
