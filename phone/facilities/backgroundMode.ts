import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { keepRunning } from 'phone/screen/front';

interface Notice {
  title?: string;
  text?: string;
  hidden?: boolean;
  resume?: boolean;
}

/** Keeps the app running in the background, with a notice that tells the user so. */
export function backgroundMode() {
  const state = { isEnabled: false, notice: {} as Notice };
  const turn = (isEnabled: boolean) => {
    state.isEnabled = isEnabled;
    keepRunning(isEnabled);
  };
  if (isAndroid) {
    place('cordova.plugins.backgroundMode', {
      setDefaults: (notice: Notice) => void Object.assign(state.notice, notice),
      enable: () => turn(true),
      disable: () => turn(false),
      disableWebViewOptimizations: () => undefined,
    });
  }
  return state;
}
