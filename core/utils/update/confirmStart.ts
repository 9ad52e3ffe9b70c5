import { service } from 'core/utils/service';
import { Screens } from 'core/utils/navigation/Screens';
import { Time } from 'core/utils/time/Time';

declare global {
  interface Window {
    /** Tells the start-up loader that this set of scripts works. */
    BOOTSTRAP_OK?: boolean;
  }
}

const PROBATION_MS = 500;

/** The first screen stands in the page, seen or not, and the app still runs a moment later: the start counts as good. */
export function confirmStart(): void {
  void service(Screens)
    .firstScreenDrawn.then(() => service(Time).delay(PROBATION_MS))
    .then(() => (window.BOOTSTRAP_OK = true));
}
