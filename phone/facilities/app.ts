import { later } from 'phone/bridge/browser';
import { fireOnDocument } from 'phone/bridge/events';
import { killPage } from 'phone/bridge/killPage';
import { awake } from 'phone/bridge/page';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import type { Notification } from 'phone/facilities/notifications';
import { permissions } from 'phone/permissions/phonePermissions';
import { display } from 'phone/screen/display';
import { isAppInFront, leaveApp, returnToApp } from 'phone/screen/front';
import { showHomeScreen } from 'phone/screen/homeScreen';

/** The app in front or in the background, and its end. */
export function app(notifications: Notification[], camera: { readonly isOpen: boolean }) {
  if (isAndroid) {
    place('navigator.app.exitApp', () => later(end));
    // The system lets an app come forward by itself only when it may lie above the others.
    place('plugins.bringtofront', () =>
      later(() => {
        if (display.isOn && permissions.isGranted('overlay')) returnToApp();
      }),
    );
  }

  /** What outlives the app stays on the screen. */
  function end(): void {
    const notices = notifications.filter(({ isShown }) => isShown);
    showHomeScreen([
      ...notices.map(({ id, title, text }) => ({ label: title, text, start: { notice: String(id) } })),
      ...(camera.isOpen
        ? [
            { label: 'Camera', text: 'Take this picture', start: { picture: 'taken' as const } },
            { label: 'Camera', text: 'Cancel', start: { picture: 'cancelled' as const } },
          ]
        : []),
    ]);
  }

  return {
    get isInFront() {
      return isAppInFront();
    },
    /** The system gives the page no time. */
    get isAsleep() {
      return !awake.isOpen;
    },
    /**
     * After some seconds the page stands still, unless the app may run in the background. Whatever a test asks the
     * phone's facilities from inside the page then waits, too.
     */
    pause: () => void leaveApp(),
    /** The details go to the app with the event. */
    resume: (details: object = {}) => returnToApp(details),
    /** The system ends the app without a word to it. It starts again when the user opens it. */
    kill: () => void killPage().then(end),
  };
}

/** The phone's back button; an iPhone has none. */
export function back(): void {
  if (!isAndroid) throw new Error('This phone has no back button');
  fireOnDocument('backbutton');
}
