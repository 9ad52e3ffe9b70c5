import { clearRepeating, setRepeating } from 'phone/bridge/browser';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';

interface KeyEvent {
  keyCode: number;
  finished: boolean;
}

const HOLD_MS = 5000;
const REPORT_MS = 100;

/** The keys at the side of the phone, and the SOS key of phones for lone workers. */
export function keys() {
  let keyListener: Callback<KeyEvent>;
  let sosListener: Callback<number | undefined>;
  let isSosWatched = false;
  let hold: ReturnType<typeof setRepeating> | undefined;

  if (isAndroid) {
    place('plugins.buttons', {
      subscribe: (callback: Callback<KeyEvent>, ok: Callback<void>, err: Callback) =>
        answer('plugins.buttons.subscribe', ok, err, () => {
          keyListener = callback;
        }),
      unsubscribe: (ok: Callback<void>, err: Callback) =>
        answer('plugins.buttons.unsubscribe', ok, err, () => {
          keyListener = undefined;
        }),
    });
  }
  place('plugins.alarmButton', {
    listen: (ok: Callback<void>, err: Callback, configs: unknown[] = []) =>
      answer('plugins.alarmButton.listen', ok, err, () => {
        isSosWatched = configs.length > 0;
      }),
    setCallback: (callback?: Callback<number | undefined>) => {
      sosListener = callback;
    },
  });

  const releaseSos = () => clearRepeating(hold);
  return {
    press(keyCode: number): void {
      tell(keyListener, { keyCode, finished: false });
      tell(keyListener, { keyCode, finished: true });
    },
    /** Holds the SOS key until it is let go; after five seconds it triggers. */
    holdSos(): void {
      if (!isSosWatched) throw new Error('The app watches no SOS key on this phone');
      releaseSos();
      const start = performance.now();
      hold = setRepeating(() => {
        const msLeft = HOLD_MS - (performance.now() - start);
        if (msLeft <= 0) releaseSos();
        tell(sosListener, msLeft > 0 ? msLeft : undefined);
      }, REPORT_MS);
    },
    releaseSos,
  };
}
