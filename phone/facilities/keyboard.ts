import { fireOnWindow } from 'phone/bridge/events';
import { place } from 'phone/bridge/place';
import { isIOS } from 'phone/bridge/platform';

const HEIGHT_PX = 280;

/** The keyboard on the screen. It covers nothing here, but the app is told of it. */
export function keyboard() {
  const state = { isShown: false, isAccessoryBarHidden: true, resizeMode: 'native' };
  place('Keyboard', {
    get isVisible() {
      return state.isShown;
    },
    ...(isIOS && {
      hideFormAccessoryBar: (isHidden: boolean) => void (state.isAccessoryBarHidden = isHidden),
      setResizeMode: (mode: string) => void (state.resizeMode = mode),
    }),
  });
  return {
    get isShown() {
      return state.isShown;
    },
    show(): void {
      state.isShown = true;
      fireOnWindow('keyboardDidShow', { keyboardHeight: HEIGHT_PX });
    },
    hide(): void {
      state.isShown = false;
      fireOnWindow('keyboardDidHide');
    },
  };
}
