import { fireOnDocument } from 'phone/bridge/events';
import { ask } from 'phone/screen/ask';

let putAway: (() => void) | undefined;

export function isAppInFront(): boolean {
  return !putAway;
}

/** Something else comes to the front: the home screen, the settings, another app. The app's page runs on behind it. */
export function leaveApp(title = 'The app is in the background', text = ''): void {
  if (putAway) return;
  const { answer, close } = ask({ title, text, choices: { 'Back to the app': true } });
  putAway = close;
  void answer.then(() => returnToApp());
  fireOnDocument('pause');
}

/** The details reach the app with the event. */
export function returnToApp(details: object = {}): void {
  if (!putAway) return;
  putAway();
  putAway = undefined;
  fireOnDocument('resume', details);
}
