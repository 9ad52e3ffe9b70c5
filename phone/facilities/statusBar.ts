/*
 * Keeps the status bar as a plain state object: the placed functions only change its fields, and
 * whoever called statusBar() reads them there.
 */
import { place } from 'phone/bridge/place';

export function statusBar() {
  const state = { isVisible: true, isOverlaying: true, colour: '#000000' };
  place('StatusBar', {
    show: () => void (state.isVisible = true),
    hide: () => void (state.isVisible = false),
    overlaysWebView: (isOverlaying: boolean) => void (state.isOverlaying = isOverlaying),
    backgroundColorByHexString: (colour: string) => void (state.colour = colour),
  });
  return state;
}
