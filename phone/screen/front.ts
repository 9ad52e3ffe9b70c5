import { clearTimer, setTimer } from 'phone/bridge/browser';
import { fireOnDocument } from 'phone/bridge/events';
import { awake, visible } from 'phone/bridge/page';
import { ask } from 'phone/screen/ask';

/** Lies between the user and the app. */
interface Cover {
  /** A question of the system leaves the page to be seen, and running. */
  hidesPage: boolean;
}

/** A page that was left may finish what it does; one that was woken gets as long. */
const LAST_SECONDS_MS = 5000;

const covers = new Set<Cover>();
const listeners: (() => void)[] = [];
let runsInBackground = false;
let sleep: ReturnType<typeof setTimer> | undefined;

export function isAppInFront(): boolean {
  return !covers.size;
}

export function onFrontChange(listener: () => void): void {
  listeners.push(listener);
}

/**
 * Something comes between the user and the app, which is paused until nothing lies there any more. Gives the function
 * that takes it away; its details go to the app with the event.
 */
export function coverApp(hidesPage = true): (details?: object) => void {
  const cover = { hidesPage };
  const wasInFront = isAppInFront();
  covers.add(cover);
  if (wasInFront) fireOnDocument('pause');
  settle();
  return (details = {}) => {
    if (!covers.delete(cover)) return;
    settle();
    if (isAppInFront()) fireOnDocument('resume', details);
  };
}

/** Whether the page goes on behind other apps for as long as it likes. */
export function keepRunning(isAllowed: boolean): void {
  runsInBackground = isAllowed;
  settle();
}

/** Something happens that the system wakes a sleeping page for. */
export function wakePage(): void {
  awake.open();
  settle();
}

function settle(): void {
  const isHidden = [...covers].some(({ hidesPage }) => hidesPage);
  clearTimer(sleep);
  if (isHidden) visible.close();
  else visible.open();
  if (!isHidden || runsInBackground) awake.open();
  else if (awake.isOpen) sleep = setTimer(() => awake.close(), LAST_SECONDS_MS);
  for (const listener of listeners) listener();
}

let takeAway: ((details?: object) => void) | undefined;

/**
 * Another app comes to the front: the home screen, the settings, a viewer. Gives the way back from there, which leads
 * nowhere when the user has gone another one.
 */
export function leaveApp(title = 'The app is in the background', text = ''): (details?: object) => void {
  if (takeAway) return () => undefined;
  const { answer, close } = ask({ title, text, choices: { 'Back to the app': true } });
  const uncover = coverApp();
  const goBack = (details?: object) => {
    if (takeAway !== goBack) return;
    takeAway = undefined;
    close();
    uncover(details);
  };
  takeAway = goBack;
  void answer.then(() => goBack());
  return goBack;
}

/** Takes other apps away. A dark screen stays dark. */
export function returnToApp(details?: object): void {
  takeAway?.(details);
}
