/*
 * Builds the points that guards scan at the company's sites, as a union of three shapes told apart
 * by type: NFC tags, beacons and geofences. A small builder for each shape fills in what is alike,
 * and checkpoints() puts the entries into a new array on every call. The ids are fixed, because
 * jobs, tours and incidents refer to them by number: tour point 3011 lies at checkpoint 1101.
 * Beacons without a site are listed apart, with no id.
 */
import { sites } from 'server/company/zones';

interface CheckpointBase {
  id: number;
  zoneId: number;
  /** What a scan reads: the id of a tag, the MAC of a beacon. A geofence has a made-up one. */
  identifier: string;
  name: string;
  description: string;
  markedForReplacement?: { userId: number; created: string; remarks: string };
}

/** What a scan does besides: it starts and ends the work time (az) or the time on the site (oz). */
interface Actions {
  azStart: boolean;
  azEnd: boolean;
  ozStart: boolean;
  ozEnd: boolean;
  logout: boolean;
}

interface TagCheckpoint extends CheckpointBase {
  type: 'object.tag.nfc';
  /**
   * May be missing on a tag, while a beacon has to spell its actions out and a geofence has none,
   * so narrow by type before reading it.
   */
  actions?: Actions;
}

/** What the company has bought. */
export interface Transmitter {
  mac: string;
  serial: string;
}

interface BeaconCheckpoint extends CheckpointBase {
  type: 'tag.blb';
  info: Transmitter;
  /** In dBm; null takes the app's own. */
  signalThreshold: number | null;
  actions: Actions;
}

interface GeofenceCheckpoint extends CheckpointBase {
  type: 'tag.gps';
  latitude: number;
  longitude: number;
  /** In metres. */
  radius: number;
}

export type Checkpoint = TagCheckpoint | BeaconCheckpoint | GeofenceCheckpoint;

/**
 * The beacons hold this very object: a change in place would reach all of them. Spread it into a
 * new one instead, as checkpoint 2104 does.
 */
export const noActions: Actions = { azStart: false, azEnd: false, ozStart: false, ozEnd: false, logout: false };

const tag = (id: number, zoneId: number, identifier: string, name: string, description = ''): TagCheckpoint => ({
  id,
  zoneId,
  type: 'object.tag.nfc',
  identifier,
  name,
  description,
});

/**
 * The MAC is both the identifier that a scan reads and info.mac, so another transmitter has to
 * replace the two together.
 */
const beacon = (id: number, zoneId: number, mac: string, serial: string, name: string): BeaconCheckpoint => ({
  id,
  zoneId,
  type: 'tag.blb',
  identifier: mac,
  name,
  description: '',
  info: { mac, serial },
  signalThreshold: -75,
  actions: noActions,
});

/**
 * The identifier is made from the id, 1105 giving geofence-1105, and is unique as long as the ids
 * are.
 */
const geofence = (
  id: number,
  zoneId: number,
  name: string,
  latitude: number,
  longitude: number,
  radius: number,
): GeofenceCheckpoint => ({
  id,
  zoneId,
  type: 'tag.gps',
  identifier: `geofence-${id}`,
  name,
  description: '',
  latitude,
  longitude,
  radius,
});

export function checkpoints(): Checkpoint[] {
  // In 2104 the switches come after the spread and win over noActions, so that one tag both starts
  // and ends the work time.
  return [
    tag(1101, sites.warehouse, '04D10A01', 'Haupttor', 'Innenseite des rechten Torpfostens'),
    tag(1102, sites.warehouse, '04D10A02', 'Brandmeldezentrale', 'Raum 0.14, neben dem Bedienfeld'),
    tag(1103, sites.warehouse, '04D10A03', 'Gefahrstofflager', 'Nur mit Schlüssel 7 zugänglich'),
    beacon(1104, sites.warehouse, 'C4:7C:8D:1A:20:01', 'SN2001', 'Hochregal, Gang 7'),
    geofence(1105, sites.warehouse, 'Lkw-Stellplatz', 51.3069, 9.5368, 40),
    tag(1201, sites.transshipment, '04D10B01', 'Pforte'),
    tag(1202, sites.transshipment, '04D10B02', 'Kühlhalle', 'Außen neben der Schleuse'),
    beacon(1203, sites.transshipment, 'C4:7C:8D:1A:20:02', 'SN2002', 'Verladerampe'),
    tag(2101, sites.headOffice, '04D10C01', 'Haupteingang'),
    tag(2102, sites.headOffice, '04D10C02', 'Serverraum', 'Untergeschoss, kein Empfang'),
    {
      ...tag(2104, sites.headOffice, '04D10C04', 'Personaleingang'),
      actions: { ...noActions, azStart: true, azEnd: true },
    },
    beacon(2103, sites.headOffice, 'C4:7C:8D:1A:20:03', 'SN2003', 'Dachterrasse'),
    tag(2201, sites.residentialPark, '04D10D01', 'Tiefgarage'),
    tag(2202, sites.residentialPark, '04D10D02', 'Heizungskeller Haus B'),
    geofence(2203, sites.residentialPark, 'Spielplatz', 51.3126, 9.4281, 25),
  ];
}

/** Still in their box: no site has them yet. */
export function spareBeacons(): Transmitter[] {
  // None of these MACs may also stand in checkpoints(), or a beacon would be spare and in use at
  // once.
  return [
    { mac: 'C4:7C:8D:1A:20:11', serial: 'SN2011' },
    { mac: 'C4:7C:8D:1A:20:12', serial: 'SN2012' },
  ];
}
