import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';

/** Keeps the screen on, and dims it. */
export function keepAwake() {
  const state = { isAwake: false, isDimmed: false };
  const setter = (path: string, change: Partial<typeof state>) =>
    place(path, (ok: Callback<void>, err: Callback) =>
      answer(path, ok, err, () => {
        Object.assign(state, change);
      }),
    );
  setter('plugins.insomnia.keepAwake', { isAwake: true });
  setter('plugins.insomnia.allowSleepAgain', { isAwake: false });
  setter('powerManagement.dim', { isDimmed: true });
  setter('powerManagement.release', { isDimmed: false });
  return state;
}
