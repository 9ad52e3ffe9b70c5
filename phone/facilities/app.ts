import { later } from 'phone/bridge/browser';
import { fireOnDocument } from 'phone/bridge/events';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { leavePage } from 'phone/screen/leavePage';

type Details = Record<string, unknown>;

/** The app in front or in the background, and its end. */
export function app() {
  const state = { isInFront: true };

  const controls = {
    get isInFront() {
      return state.isInFront;
    },
    pause(): void {
      if (!state.isInFront) return;
      state.isInFront = false;
      fireOnDocument('pause');
    },
    /** The details go to the app with the event, for example the `pendingResult` of a camera that outlived it. */
    resume(details: Details = {}): void {
      if (state.isInFront) return;
      state.isInFront = true;
      fireOnDocument('resume', details);
    },
  };

  if (isAndroid) {
    place('navigator.app.exitApp', () => later(leavePage));
    place('plugins.bringtofront', () => later(() => controls.resume()));
  }
  return controls;
}

/** The phone's back button; an iPhone has none. */
export function back(): void {
  if (!isAndroid) throw new Error('This phone has no back button');
  fireOnDocument('backbutton');
}
