/*
 * Describes as data what the panel offers: groups of controls, each with functions that read or
 * change the phone they are given. The panel calls the readers again and again and the others on a
 * click or change, and it shows the message of whatever error they throw. Most controls act on the
 * phone directly. Those of the office post to the development server, and for a push the server's
 * answer is then handed to the phone as a received message.
 */
import { type ConnectionType } from 'phone/facilities/network';
import type { Point } from 'phone/location/geography';
import type { Reception } from 'phone/location/Receiver';
import type { PermissionName, PermissionState } from 'phone/permissions/Permissions';
import type { Phone } from 'phone/Phone';
import { beaconAt, beacons, fences, tags } from 'phone/panel/company';

/**
 * The kind decides how the panel draws a control and which functions it calls. A new kind needs a
 * case in the panel's drawControl as well. The functions get and lines run at every refresh, so
 * they should be quick and change nothing.
 */
export type Control =
  | { kind: 'button'; label: string; run: (phone: Phone) => unknown }
  | { kind: 'switch'; label: string; get(phone: Phone): boolean; set(phone: Phone, isOn: boolean): void }
  | { kind: 'choice'; label: string; options: string[]; get(phone: Phone): string; set(phone: Phone, to: string): void }
  | { kind: 'field'; label: string; start: string; suggestions?: Record<string, string>; actions: Action[] }
  | { kind: 'list'; label: string; lines(phone: Phone): string[] };

/**
 * The value is the text of the field at the moment of the click, unchecked; an action that needs a
 * certain form must test it itself.
 */
interface Action {
  label: string;
  run(phone: Phone, value: string): unknown;
}

export interface Group {
  title: string;
  controls: Control[];
  /** Left out on an iPhone. */
  androidOnly?: boolean;
  /** In a wide window the first one of the second column. */
  startsColumn?: boolean;
}

/**
 * The panel offers the values of these four lists in this order and hands the chosen one back as a
 * plain string.
 */
const CONNECTIONS: ConnectionType[] = ['wifi', '5g', '4g', '2g', 'none'];
const PERMISSIONS: PermissionName[] = ['location', 'notifications', 'bluetooth', 'calls', 'storage', 'overlay'];
const STATES: PermissionState[] = ['notAsked', 'granted', 'whileInUse', 'deniedOnce', 'deniedAlways'];
const RECEPTIONS: Reception[] = ['outdoors', 'indoors', 'none'];
/**
 * A degree of latitude is about 111 km, so this is about 100 m. It fits only north and south, as
 * degrees of longitude get shorter away from the equator.
 */
const HUNDRED_M = 0.0009; // degrees
const VOLUME_UP = 24;

function pointAt(value: string): Point {
  // "50.1, 8.6" gives 50.1 and 8.6, since Number ignores the blank after the comma.
  const [latitude, longitude] = value.split(',').map(Number);
  // Text without a comma leaves the longitude undefined, which is not finite either. The error's
  // text shows the user the expected form.
  if (!Number.isFinite(latitude) || !Number.isFinite(longitude)) throw new Error('Latitude, longitude');
  return { latitude, longitude };
}

/** In from the south and out to the north, at a run: nobody wants to wait for minutes. */
async function walkPast(gps: Phone['gps'], { latitude, longitude }: Point): Promise<void> {
  // For a latitude of 50 the phone jumps to 49.9991 and then walks to 50.0009, about 200 m with
  // the point in the middle. The longitude stays the same.
  gps.moveTo({ latitude: latitude - HUNDRED_M, longitude });
  await gps.walkTo({ latitude: latitude + HUNDRED_M, longitude }, 8);
}

/** The development server has the office, too. */
async function raise(event: string): Promise<void> {
  // The answer's content is not needed, but a refusal still rejects and so reaches the panel's
  // message.
  await tellOffice('events', { event });
}

/** The panel is the push service, too. */
async function push({ push: service }: Phone, subject: string): Promise<void> {
  // The server only composes the message and names the token it is meant for; the delivery happens
  // below.
  const answer = await tellOffice('pushes', { subject });
  const sent = (await answer.json()) as { token?: string; message: Record<string, unknown> };
  // The message is handed over only if its token is the one this phone holds. Otherwise it is
  // meant for another phone or an earlier login, and this one must not receive it.
  if (sent.token !== service.token) throw new Error('The guard has not logged in on this phone');
  service.receive(sent.message);
}

async function tellOffice(page: string, body: object): Promise<Response> {
  const headers = { 'Content-Type': 'application/json' };
  const answer = await fetch(`/dev/${page}`, { method: 'POST', headers, body: JSON.stringify(body) });
  // fetch rejects only when no answer comes, so a status such as 404 has to be turned into an
  // error here.
  if (!answer.ok) throw new Error('There is nothing to tell');
  return answer;
}

/**
 * Groups and controls appear in the order of this list. Each function takes its facility from the
 * phone passed in, so nothing here holds on to a phone that a restart has replaced.
 */
export const groups: Group[] = [
  {
    title: 'Tags, beacons, position',
    controls: [
      { kind: 'switch', label: 'NFC', get: ({ nfc }) => nfc.enabled, set: ({ nfc }, isOn) => (nfc.enabled = isOn) },
      {
        kind: 'field',
        label: 'Tag',
        start: '04A2B3C4',
        suggestions: { '04A2B3C4': 'Identity card of the guard', ...tags },
        actions: [
          { label: 'Scan', run: scan },
          { label: 'Blank', run: (phone) => scan(phone) },
        ],
      },
      {
        kind: 'switch',
        label: 'Bluetooth',
        // This is read again at each refresh, so the switch also follows changes that were not
        // made in the panel.
        get: ({ bluetooth }) => bluetooth.enabled,
        set: ({ bluetooth }, isOn) => (bluetooth.enabled = isOn),
      },
      {
        kind: 'field',
        label: 'Beacon',
        start: Object.keys(beacons)[0],
        suggestions: beacons,
        actions: [
          { label: 'Near', run: ({ bluetooth }, address) => bluetooth.layDown(beaconAt(address)) },
          { label: 'Walk past', run: ({ bluetooth }, address) => bluetooth.walkPast(beaconAt(address)) },
          { label: 'Gone', run: ({ bluetooth }, address) => bluetooth.takeAway(address) },
        ],
      },
      {
        kind: 'switch',
        label: 'Location',
        get: ({ gps }) => gps.enabled,
        set: ({ gps }, isOn) => (gps.enabled = isOn),
      },
      {
        kind: 'choice',
        label: 'Reception',
        options: RECEPTIONS,
        get: ({ gps }) => gps.reception,
        // The cast holds because the options come from RECEPTIONS; a value added to the select by
        // a refresh came from the phone itself.
        set: ({ gps }, to) => (gps.reception = to as Reception),
      },
      {
        kind: 'field',
        label: 'Position',
        start: Object.keys(fences)[0],
        suggestions: fences,
        actions: [
          { label: 'Go', run: ({ gps }, value) => gps.moveTo(pointAt(value)) },
          { label: 'Walk past', run: ({ gps }, value) => walkPast(gps, pointAt(value)) },
        ],
      },
    ],
  },
  {
    title: 'Phone',
    controls: [
      {
        kind: 'choice',
        label: 'Network',
        options: CONNECTIONS,
        get: ({ network }) => network.type,
        // This goes through a method, not an assignment as with the reception, so the network can
        // act on the change.
        set: ({ network }, to) => network.set(to as ConnectionType),
      },
      {
        kind: 'choice',
        label: 'Battery, %',
        options: ['100', '80', '50', '20', '5'],
        // Options are strings, so the level becomes one, too: 80 must equal "80" to be found among
        // them.
        get: ({ battery }) => String(battery.level),
        // Only the level is passed here and only isPlugged by the charger's switch, so neither
        // control states a value for the other.
        set: ({ battery }, to) => battery.set({ level: Number(to) }),
      },
      {
        kind: 'switch',
        label: 'Charger',
        get: ({ battery }) => battery.isPlugged,
        set: ({ battery }, isPlugged) => battery.set({ isPlugged }),
      },
      {
        kind: 'switch',
        label: 'Screen',
        get: ({ screen }) => screen.isOn,
        // The switch has one setter but the screen has two methods, so the new state picks between
        // them; the keyboard and the app below work alike.
        set: ({ screen }, isOn) => (isOn ? screen.on() : screen.off()),
      },
      {
        kind: 'switch',
        label: 'Keyboard',
        get: ({ keyboard }) => keyboard.isShown,
        set: ({ keyboard }, isShown) => (isShown ? keyboard.show() : keyboard.hide()),
      },
      {
        kind: 'switch',
        label: 'Storage full',
        get: ({ storage }) => storage.isFull,
        set: ({ storage }, isFull) => void (isFull ? storage.fill() : storage.free()),
      },
    ],
  },
  {
    title: 'App',
    controls: [
      {
        kind: 'switch',
        label: 'In front',
        get: ({ app }) => app.isInFront,
        // Ticking the box resumes the app and clearing it pauses it; the process is ended only by
        // the separate button.
        set: ({ app }, isInFront) => (isInFront ? app.resume() : app.pause()),
      },
      { kind: 'button', label: 'Kill', run: ({ app }) => app.kill() },
    ],
  },
  {
    title: 'Office',
    controls: [
      { kind: 'button', label: 'Confirm the alarm', run: () => raise('alarm:confirmed') },
      { kind: 'button', label: 'Write a memo', run: () => raise('MEMO::NEW') },
      { kind: 'button', label: 'Assign a case', run: () => raise('CASE::ASSIGNED') },
      { kind: 'button', label: 'Comment on a case', run: () => raise('CASE::COMMENT::NEW') },
      { kind: 'button', label: 'Approve an absence', run: (phone) => push(phone, 'HAS_APPROVED_ABSENCE') },
      { kind: 'button', label: 'Assign shifts', run: (phone) => push(phone, 'SHIFT_WAS_ASSIGNED') },
      { kind: 'button', label: 'Comment on an absence', run: (phone) => push(phone, 'HAS_CREATED_ABSENCE_COMMENT') },
    ],
  },
  {
    title: 'Calls',
    startsColumn: true,
    controls: [
      {
        kind: 'field',
        label: 'Number',
        start: '+49 69 90009130',
        actions: [{ label: 'Ring', run: ({ call }, number) => call.ring(number) }],
      },
      { kind: 'button', label: 'Answer', run: ({ call }) => call.answer() },
      { kind: 'button', label: 'End', run: ({ call }) => call.end() },
    ],
  },
  {
    title: 'Keys',
    androidOnly: true,
    controls: [
      { kind: 'button', label: 'Back', run: (phone) => phone.back() },
      { kind: 'button', label: 'Volume up', run: ({ keys }) => keys.press(VOLUME_UP) },
      { kind: 'button', label: 'Hold SOS', run: ({ keys }) => keys.holdSos() },
      { kind: 'button', label: 'Let go of SOS', run: ({ keys }) => keys.releaseSos() },
    ],
  },
  {
    title: 'Permissions',
    controls: [
      { kind: 'button', label: 'Allow everything', run: ({ permissions }) => permissions.grantAll() },
      ...PERMISSIONS.map((name): Control => ({
        kind: 'choice',
        label: name,
        options: STATES,
        // Each permission gets its own choice, and its functions keep the name they were made
        // with.
        get: ({ permissions }) => permissions.get(name),
        // The brackets make the name the key: choosing "granted" for the location passes {
        // location: 'granted' }, with no word about the other permissions.
        set: ({ permissions }, to) => permissions.set({ [name]: to as PermissionState }),
      })),
    ],
  },
  {
    title: 'What the app did',
    controls: [
      { kind: 'list', label: 'Notifications', lines: (phone) => shownNotices(phone) },
      { kind: 'list', label: 'Toasts', lines: ({ toasts }) => toasts.map(({ message }) => message) },
      { kind: 'list', label: 'Calls', lines: ({ calls }) => calls.map(({ number }) => number) },
      { kind: 'list', label: 'Sounds', lines: ({ sounds }) => sounds.map(({ src }) => src.split('/').at(-1)!) },
      { kind: 'list', label: 'Vibrations', lines: ({ vibrations }) => vibrations.map(String) },
      { kind: 'list', label: 'Said', lines: ({ spoken }) => spoken.map(({ text }) => text) },
    ],
  },
];

/**
 * Serves two buttons: "Scan" passes the field's text as the id, "Blank" passes none. Being a
 * function declaration, it can be used in the list above.
 */
function scan({ nfc }: Phone, id?: string): void {
  // A scan that is not read returns a false value, not an error, so it is turned into one that the
  // panel can show.
  if (!nfc.scan(id)) throw new Error('The phone has read nothing');
}

function shownNotices({ notifications }: Phone): string[] {
  // Notices no longer shown drop out of the list at the next refresh. One without a text shows its
  // title alone instead of the word "undefined".
  return notifications.filter(({ isShown }) => isShown).map(({ title, text }) => `${title} ${text ?? ''}`);
}
