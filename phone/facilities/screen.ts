import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { display } from 'phone/screen/display';

/** What the app learns of the display, and does with it. */
export function screen() {
  let listener: Callback<boolean>;
  display.onChange((isOn) => tell(listener, isOn));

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
      unlock: (ok: Callback<void>, err: Callback) => answer('screenLocker.unlock', ok, err, () => display.turn(true)),
      // Only lets go of the screen: the phone goes dark by its own time-out.
      lock: (ok: Callback<void>, err: Callback) => answer('screenLocker.lock', ok, err, () => undefined),
    });
  }
  return {
    get isOn() {
      return display.isOn;
    },
    on: () => display.turn(true),
    off: () => display.turn(false),
  };
}
