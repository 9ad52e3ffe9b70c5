import { listen } from 'phone/bridge/browser';
import { awake } from 'phone/bridge/page';
import { memory } from 'phone/bridge/phoneMemory';

const FAREWELLS = ['pagehide', 'beforeunload', 'unload', 'visibilitychange'];
let isKilled = false;

/** A page that the system kills takes no leave. To be called before the app has listeners. */
export function withholdFarewells(): void {
  const withhold = (event: Event) => {
    if (isKilled) event.stopImmediatePropagation();
  };
  for (const type of FAREWELLS) listen(window, type, withhold, true);
}

/** From now on nothing reaches the page. Resolves when the phone has written down what it has to remember. */
export async function killPage(): Promise<void> {
  isKilled = true;
  awake.lock();
  await memory.settled();
}
