/*
 * Holds where the simulated phone is and how well it receives, and makes fixes from that. A change
 * of place or reception is published to the listeners, while locate serves a single request from
 * the last fix, a new one or the next that is published. Place and reception are records in the
 * phone's memory; the last fix and the listeners belong to this object alone.
 */
import { clearTimer, setTimer } from 'phone/bridge/browser';
import { memory } from 'phone/bridge/phoneMemory';
import type { Point } from 'phone/location/geography';
import { permissions } from 'phone/permissions/phonePermissions';
import { switches } from 'phone/screen/switches';

export interface Coordinates extends Point {
  /** Metres. */
  accuracy: number;
  altitude: number;
  heading: number;
  speed: number;
}

export interface Fix {
  coords: Coordinates;
  timestamp: number;
}

export type FixListener = (fix: Fix) => void;

export type Reception = 'outdoors' | 'indoors' | 'none';

const START: Coordinates = {
  latitude: 51.3062,
  longitude: 9.5355,
  accuracy: 8,
  altitude: 138,
  heading: 0,
  speed: 0,
};
/** Between walls a phone only guesses, from the networks it hears. */
const INDOORS_ACCURACY_M = 65;

/** The phone's receiver of positions, which all facilities share. */
export class Receiver {
  private readonly state = memory.record<{ reception: Reception }>('reception', { reception: 'outdoors' });
  private readonly place = memory.record('position', START);
  private readonly listeners = new Set<FixListener>();
  private last?: Fix;

  get position(): Coordinates {
    // A copy, because takeFix coarsens the accuracy of what it gets, and the stored place must
    // keep its own.
    return { ...this.place };
  }

  get reception(): Reception {
    return this.state.reception;
  }

  set reception(reception: Reception) {
    this.state.reception = reception;
    this.publish();
  }

  moveTo(place: Partial<Coordinates>): void {
    // Fields that are left out stay: from the start, a move to latitude 50 keeps longitude 9.5355.
    Object.assign(this.place, place);
    this.publish();
  }

  /** Gives the function that ends it. */
  listen(listener: FixListener): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** One fix, if the user and the switch allow it. Without reception it comes late or never. */
  async locate({ maximumAge = 0, timeout = Infinity }: PositionOptions = {}): Promise<Fix> {
    // The question comes first, since the check below reads what the user has answered. The codes
    // 1, 2 and 3 in this class are those of the browser's own geolocation errors.
    await permissions.request('location');
    if (!permissions.isGranted('location')) throw { code: 1, message: 'User denied Geolocation' };
    if (!switches.isOn('location')) throw { code: 2, message: 'Position unavailable' };
    // With a maximumAge of 60000, a fix from 40 seconds ago will do, even without reception.
    if (this.last && Date.now() - this.last.timestamp <= maximumAge) return this.last;
    return this.reception === 'none' ? this.waitForFix(timeout) : this.takeFix();
  }

  private publish(): void {
    // Forgetting the last fix keeps a later locate with a large maximumAge from handing it out.
    if (!switches.isOn('location') || !permissions.isGranted('location')) this.last = undefined;
    else if (this.reception !== 'none') {
      const fix = this.takeFix();
      // Goes over a copy, so a listener that joins during the round waits for the next fix.
      for (const listener of [...this.listeners]) listener(fix);
    }
  }

  private takeFix(): Fix {
    const coords = this.position;
    // Indoors an accuracy of 8 becomes 65, while one of 100 stays as it is.
    if (this.reception === 'indoors') coords.accuracy = Math.max(coords.accuracy, INDOORS_ACCURACY_M);
    this.last = { coords, timestamp: Date.now() };
    return this.last;
  }

  private waitForFix(timeoutMs: number): Promise<Fix> {
    return new Promise((resolve, reject) => {
      // The listener may name timer, which is declared further down, because listen merely stores
      // it and a later publish calls it.
      const end = this.listen((fix) => {
        end();
        clearTimer(timer);
        resolve(fix);
      });
      const giveUp = () => {
        end();
        reject({ code: 3, message: 'Timeout expired' });
      };
      // A timer that is to wait for ever would ring at once.
      const timer = Number.isFinite(timeoutMs) ? setTimer(giveUp, timeoutMs) : undefined;
    });
  }
}
