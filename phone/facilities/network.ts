import { fireOnDocument, fireOnWindow, isReady } from 'phone/bridge/events';
import { memory } from 'phone/bridge/phoneMemory';
import { place } from 'phone/bridge/place';
import { NetworkCut } from 'phone/network/NetworkCut';

export type ConnectionType = 'wifi' | 'ethernet' | '2g' | '3g' | '4g' | '5g' | 'cellular' | 'none' | 'unknown';

/** Network information, and a network that can really be lost. */
export function network() {
  const state = memory.record('network', { type: 'wifi' });
  const cut = new NetworkCut();
  cut.install();
  const listeners: ((isOnline: boolean) => void)[] = [];
  let isOnline = true;

  place('navigator.connection', {
    get type() {
      return state.type;
    },
  });
  Object.defineProperty(navigator, 'onLine', { get: () => state.type !== 'none', configurable: true });

  function apply(): void {
    const wasOnline = isOnline;
    isOnline = state.type !== 'none';
    cut.set(!isOnline);
    if (wasOnline === isOnline) return;
    for (const listener of listeners) listener(isOnline);
    if (!isReady()) return;
    fireOnWindow(isOnline ? 'online' : 'offline');
    fireOnDocument(isOnline ? 'online' : 'offline');
  }

  return {
    get type() {
      return state.type;
    },
    /** With 'none' everything but the page's own files is out of reach. */
    set(type: ConnectionType): void {
      state.type = type;
      apply();
    },
    /** For the start of the phone: what was kept takes effect. */
    apply,
    get isOnline() {
      return isOnline;
    },
    onChange: (listener: (isOnline: boolean) => void) => void listeners.push(listener),
    /** For the phone's own services, which need no page. */
    fetch: (url: string, init: RequestInit) => cut.request(url, init),
  };
}
