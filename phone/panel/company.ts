import { checkpoints } from 'server/company/checkpoints';
import { keys } from 'server/company/keys';

/** What the demo company has hung up at its sites, for the panel to hold to the phone. Values are named by places. */
const places = checkpoints();
const named = <T extends (typeof places)[0]>(list: T[], value: (place: T) => string): Record<string, string> =>
  Object.fromEntries(list.map((place) => [value(place), place.name]));

const beaconPoints = places.filter((place) => place.type === 'tag.blb');
const fencePoints = places.filter((place) => place.type === 'tag.gps');

export const tags = {
  ...named(
    places.filter((place) => place.type === 'object.tag.nfc'),
    ({ identifier }) => identifier,
  ),
  ...Object.fromEntries(keys().flatMap(({ identifier, name }) => (identifier ? [[identifier, name]] : []))),
};
export const beacons = named(beaconPoints, ({ info }) => info.mac);
export const fences = named(fencePoints, ({ latitude, longitude }) => `${latitude}, ${longitude}`);

/** As it advertises itself. Its maker puts the serial number into the name. */
export function beaconAt(address: string): { address: string; name?: string; battery: number } {
  const serial = beaconPoints.find(({ info }) => info.mac === address)?.info.serial;
  return { address, name: serial?.replace('SN', 'BlueUp-04-'), battery: 80 };
}
