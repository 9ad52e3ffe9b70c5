import { later } from 'phone/bridge/browser';
import { fireOnDocument } from 'phone/bridge/events';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { isAppInFront, leaveApp, returnToApp } from 'phone/screen/front';
import { leavePage } from 'phone/screen/leavePage';

/** The app in front or in the background, and its end. */
export function app() {
  if (isAndroid) {
    place('navigator.app.exitApp', () => later(leavePage));
    place('plugins.bringtofront', () => later(() => returnToApp()));
  }
  return {
    get isInFront() {
      return isAppInFront();
    },
    pause: () => leaveApp(),
    /** The details go to the app with the event, for example the `pendingResult` of a camera that outlived it. */
    resume: (details: object = {}) => returnToApp(details),
  };
}

/** The phone's back button; an iPhone has none. */
export function back(): void {
  if (!isAndroid) throw new Error('This phone has no back button');
  fireOnDocument('backbutton');
}
