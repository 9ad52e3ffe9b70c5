/*
 * Remembers the battery's level and plug, and sends both to the window as a batterystatus event
 * after each change and soon after a listener for it registers.
 */
import { later } from 'phone/bridge/browser';
import { fireOnWindow } from 'phone/bridge/events';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';

interface Battery {
  /** Percent. */
  level: number;
  isPlugged: boolean;
}

export function battery() {
  const state = memory.record<Battery>('battery', { level: 80, isPlugged: false });
  const report = () => fireOnWindow('batterystatus', { ...state });

  // A phone tells the level as soon as somebody wants to know.
  place('addEventListener', (type: string, listener: EventListener, options?: AddEventListenerOptions) => {
    // Taken from the prototype, because the window's own function is now this one and would call
    // itself without end.
    EventTarget.prototype.addEventListener.call(window, type, listener, options);
    if (type === 'batterystatus') later(report);
  });

  return {
    get level() {
      return state.level;
    },
    get isPlugged() {
      return state.isPlugged;
    },
    set(change: Partial<Battery>): void {
      Object.assign(state, change);
      report();
    },
  };
}
