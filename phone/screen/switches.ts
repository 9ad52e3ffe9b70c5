/*
 * Holds three on/off switches in a record from `memory` and tells the listeners of a switch when
 * its value changes.
 */
import { memory } from 'phone/bridge/phoneMemory';

type Switch = 'nfc' | 'bluetooth' | 'location';
type Listener = (isOn: boolean) => void;

const state = memory.record('switches', { nfc: true, bluetooth: true, location: true });
const listeners: Record<Switch, Listener[]> = { nfc: [], bluetooth: [], location: [] };

/** The switches of the phone's settings, which several facilities look at. */
export const switches = {
  isOn: (name: Switch): boolean => state[name],
  set(name: Switch, isOn: boolean): void {
    if (state[name] === isOn) return;
    // Set before the listeners run, so one that asks `isOn` already gets the new value.
    state[name] = isOn;
    for (const listener of listeners[name]) listener(isOn);
  },
  onChange: (name: Switch, listener: Listener) => void listeners[name].push(listener),
};
