import { clearRepeating, setRepeating } from 'phone/bridge/browser';
import { answer, tell, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { distanceInMetres, headingOf, type Point, pointOnWay } from 'phone/location/geography';
import type { Coordinates, Fix, Receiver, Reception } from 'phone/location/Receiver';
import { switches } from 'phone/screen/switches';

const FIX_EVERY_MS = 1000;
const WALKING_M_PER_S = 1.4;

/** Where the phone is, and the plain geolocation of its web view. */
export function gps(receiver: Receiver) {
  const watches = new Map<number, () => void>();
  let lastWatch = 0;
  let walk: ReturnType<typeof setRepeating> | undefined;

  place('navigator.geolocation', {
    getCurrentPosition: (ok: Callback<Fix>, err: Callback, options?: PositionOptions) =>
      answer('navigator.geolocation.getCurrentPosition', ok, err, () => receiver.locate(options)),
    watchPosition: (callback: Callback<Fix>, err: Callback, options?: PositionOptions) => {
      const watch = ++lastWatch;
      watches.set(
        watch,
        receiver.listen((fix) => tell(callback, fix)),
      );
      answer('navigator.geolocation.watchPosition', callback, err, () => receiver.locate(options));
      return watch;
    },
    clearWatch: (watch: number) => {
      watches.get(watch)?.();
      watches.delete(watch);
    },
  });

  /** Carries the phone to another place; what is left out stays as it was. */
  function moveTo(goal: Partial<Coordinates>): void {
    clearRepeating(walk);
    receiver.moveTo(goal);
  }

  return {
    get enabled() {
      return switches.isOn('location');
    },
    set enabled(value: boolean) {
      switches.set('location', value);
    },
    /** Indoors positions get worse, without reception none come. */
    get reception() {
      return receiver.reception;
    },
    set reception(value: Reception) {
      receiver.reception = value;
    },
    get position() {
      return receiver.position;
    },
    moveTo,
    /** Goes there in a straight line, with a new position every second, and resolves on arrival. */
    walkTo(goal: Point, speed = WALKING_M_PER_S): Promise<void> {
      clearRepeating(walk);
      return new Promise((arrive) => {
        walk = setRepeating(() => {
          const here = receiver.position;
          if (distanceInMetres(here, goal) > speed) {
            receiver.moveTo({ ...pointOnWay(here, goal, speed), heading: headingOf(here, goal), speed });
          } else {
            moveTo({ ...goal, speed: 0 });
            arrive();
          }
        }, FIX_EVERY_MS);
      });
    },
  };
}
