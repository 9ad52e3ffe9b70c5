import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';

interface Notice {
  title?: string;
  text?: string;
  hidden?: boolean;
  resume?: boolean;
}

/** Keeps the app running in the background, with a notice that tells the user so. */
export function backgroundMode() {
  const state = { isEnabled: false, notice: {} as Notice };
  if (isAndroid) {
    place('cordova.plugins.backgroundMode', {
      setDefaults: (notice: Notice) => void Object.assign(state.notice, notice),
      enable: () => void (state.isEnabled = true),
      disable: () => void (state.isEnabled = false),
      disableWebViewOptimizations: () => undefined,
    });
  }
  return state;
}
