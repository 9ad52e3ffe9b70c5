import { expect } from 'vitest';
import type { DevServer } from 'server/DevServer';
import type { RequestEntry } from 'server/http/RequestEntry';
import type { TourCase } from 'core/module/task/tour/TourCase';
import type { Zone } from 'core/module/zone/Zone';
import type { ShiftApp } from 'tests/randomShifts/ShiftApp';
import type { Message, ShiftPhone, Walk } from 'tests/randomShifts/ShiftPhone';

/** Guards do one thing a minute, so the time tells which request belongs to what. */
const MOMENT_MS = 30_000;

/** A request, as it left a phone or came to the server. */
interface Sent {
  /** "POST incidents" */
  call: string;
  body: string;
  /** When the guard did what it tells. */
  eventTime: number;
}

interface Arrival extends Sent {
  user: string | null;
}

interface Deed {
  what: string;
  /** Nobody was logged in when it was done: whoever is next sends it. */
  user?: string;
  at: number;
  /** A guard may rely on it. */
  isTold: boolean;
  isIn(sent: Sent): boolean;
}

/** A key that went from hand to hand, with those of its ring that went along. */
interface HandOver {
  user: string;
  at: number;
  taken: number[];
  onRing: number[];
}

const WARNINGS = ['PHONE_STORAGE_FULL', 'ENTRY_NOT_STORED'];
const SCANNED = 'CHECKPOINT_SCANNED_DETAILED';

/** What a guard reads, and what the server must have got from him then. */
const PROMISES: Partial<Record<string, RegExp>> = {
  [SCANNED]: /^POST (checkpointcases|tourcase\/\d+\/tourpointcase\/\d+)$/,
  SCAN_SYNC_INFO: /^POST checkpointcases$/,
  SYNC_TAKE_KEY: /^POST keycases$/,
  SYNC_HAND_OVER_KEY: /^PUT keycases$/,
  TOUR_SUCCESSFULLY_PAUSED: /^PUT tourcase\/\d+$/,
  TOUR_SUCCESSFULLY_ABORTED: /^PUT tourcase\/\d+$/,
  ZONE_TIME_TRACKING_ACTIVATED: /^POST zonetimetrack\/zone\/\d+\/start$/,
  ZONE_TIME_TRACKING_DEACTIVATED: /^POST zonetimetrack\/zone\/\d+\/stop$/,
};

/** What guards have done and were told in a night, and whether server and phones agree with it. */
export class LogBook {
  private readonly deeds: Deed[] = [];
  private readonly handOvers: HandOver[] = [];

  constructor(
    private readonly name: string,
    private readonly server: DevServer,
    private readonly phones: ShiftPhone[],
  ) {}

  note(app: ShiftApp, what: string, isIn: Deed['isIn'], work: Promise<unknown>): void {
    const deed = this.noteTry(app, what, isIn);
    void this.isPromised(app, work).then((isTold) => (deed.isTold = isTold));
  }

  /** What need not arrive: a later one may take its place. */
  noteTry(app: ShiftApp, what: string, isIn: Deed['isIn']): Deed {
    const deed = { what, user: app.user!.username!, at: this.server.now(), isTold: false, isIn };
    this.deeds.push(deed);
    return deed;
  }

  /** He takes it for saved when the work is done, unless that gives false or the app has warned him. */
  isPromised(app: ShiftApp, work: Promise<unknown>): Promise<boolean> {
    const since = this.server.now();
    return work.then(
      (outcome) => outcome !== false && !app.gone.aborted && !this.isWarned(since),
      () => false, // refused at once: nobody was told that it is saved
    );
  }

  /** A tag that was read while nobody could log in. */
  noteScan(tagId: string): void {
    const at = this.server.now();
    const isIn = (sent: Sent) => sent.call === 'POST checkpointcases' && sent.body.includes(tagId) && isAt(sent, at);
    this.deeds.push({ what: `scan of ${tagId}`, at, isTold: true, isIn });
  }

  /** For what has no words of its own: "POST worktimetrack/start". */
  noteCall(app: ShiftApp, call: string, work: Promise<unknown>): void {
    const at = this.server.now();
    this.note(app, call, (sent) => sent.call === call && isAt(sent, at), work);
  }

  noteHandOver(app: ShiftApp, keys: Pick<HandOver, 'taken' | 'onRing'>): void {
    this.handOvers.push({ user: app.user!.username!, at: this.server.now(), ...keys });
  }

  /** Who comes back to a site finds all that he has visited on his walks. */
  checkWalks(app: ShiftApp, phone: ShiftPhone, zone: Zone): void {
    const cases = (zone.tours?.cases ?? []) as TourCase[];
    const isOpenIn = ({ tourPointCases = [] }: TourCase, name?: string) =>
      tourPointCases.some(({ visited, tourPoint }) => !visited && tourPoint?.name === name);
    const forgotten = phone.messages.filter(({ key, user, name, walk }) => {
      if (key !== SCANNED || user !== app.user?.username) return false;
      // A lost reply may have left a second one at the server.
      const same = cases.filter(({ editTimestamp }) => isSame(walk, { began: Date.parse(editTimestamp!) }));
      return same.length && same.every((one) => isOpenIn(one, name));
    });
    expect(forgotten, `${this.name}: visits forgotten by the phone`).toEqual([]);
  }

  /** In the morning, when everything has arrived. */
  check(): void {
    const { phones } = this;
    const arrivals = this.listArrivals();
    const promised = phones.flatMap(({ messages }) => messages).flatMap((message) => promisedBy(message));
    for (const deed of [...this.deeds, ...promised]) {
      const { what, user, at, isTold } = deed;
      const fault = (text: string) =>
        `${this.name}: ${what} of ${user ?? 'nobody'}, ${new Date(at).toISOString()}: ${text}`;
      const own = arrivals.filter((sent) => deed.isIn(sent));
      if (isTold) expect(own.length, fault('is lost')).toBeGreaterThan(0);
      for (const sent of own) {
        expect(sent.user, fault('has another author')).toBe(user ?? sent.user);
        expect(Math.abs(sent.eventTime - at), fault('has another time')).toBeLessThan(MOMENT_MS);
      }
      const isRepeated = phones.some((phone) => isSentNeedlessly(phone, deed));
      expect(isRepeated, fault('was sent again')).toBe(false);
    }
    for (const phone of phones) this.checkVisits(phone, arrivals);
    for (const { notes, files } of this.server.company.incidents) {
      for (const { content } of files)
        expect(content.toString(), `${this.name}: photo of an incident`).toContain(notes);
    }
    this.checkKeys(arrivals);
  }

  private isWarned(since: number): boolean {
    const messages = this.phones.flatMap((phone) => phone.messages);
    return messages.some(({ key, at }) => at >= since && WARNINGS.includes(key));
  }

  private listArrivals(): Arrival[] {
    // The log that goes with a feedback tells of everything once more.
    const isDone = ({ status, method, route }: RequestEntry) =>
      status === 100 && method !== 'GET' && route !== 'feedbacks';
    const done = this.server.requests.filter(isDone);
    return done.map(({ method, route, body, user, eventTime }) => {
      return { call: `${method} ${route}`, body: JSON.stringify(body), user, eventTime: Date.parse(eventTime) };
    });
  }

  /** Each belongs to the walk on which it was made and to the point that the guard has read, and they keep their order. */
  private checkVisits({ messages }: ShiftPhone, arrivals: Arrival[]): void {
    const { company } = this.server;
    const latest = new Map<string, number>();
    for (const { walk, name, at, user } of messages.filter((one) => one.key === SCANNED && one.walk)) {
      const isVisit = (one: Arrival) => one.user === user && one.call.includes('/tourpointcase/') && isAt(one, at);
      const place = arrivals.findIndex(isVisit);
      const visit = arrivals[place];
      const [walkId, pointId] = visit.call.match(/\d+/g)!.map(Number);
      const tourCase = company.tourCases.find(({ id }) => id === walkId)!;
      const { tourPointId } = tourCase.points.find(({ id }) => id === pointId)!;
      const points = company.tours.flatMap((tour) => tour.points);
      const fault = `${this.name}: visit of ${user}, ${new Date(at).toISOString()}`;
      expect(points.find(({ id }) => id === tourPointId)?.name, fault).toBe(name);
      expect(isSame({ began: Date.parse(tourCase.created) }, walk), `${fault} belongs to another walk`).toBe(true);
      const line = `${user} ${walkId}`;
      expect(place, `${fault} came before an earlier one`).toBeGreaterThan(latest.get(line) ?? -1);
      latest.set(line, place);
    }
  }

  /** Follows each key through the hands of the guards, in the order in which the server heard of them. */
  private checkKeys(arrivals: Arrival[]): void {
    const { keyCases, users } = this.server.company;
    const holders = new Map<number, string | undefined>();
    for (const sent of arrivals.filter(({ call }) => call.endsWith(' keycases'))) {
      const { taken, onRing } = this.handOvers.find((one) => one.user === sent.user && isAt(sent, one.at))!;
      if (sent.call.startsWith('POST')) for (const id of taken) holders.set(id, sent.user!);
      else for (const id of [taken[0], ...onRing]) if (holders.get(id) === sent.user) holders.set(id, undefined);
    }
    for (const [keyId, holder] of holders) {
      const open = keyCases.find((one) => one.keyId === keyId && !one.returned);
      const atServer = users.find(({ id }) => id === open?.userId)?.username;
      expect(atServer, `${this.name}: holder of key ${keyId}`).toBe(holder);
    }
  }
}

function promisedBy({ key, name = '', user, at }: Message): Deed[] {
  const call = PROMISES[key];
  const isIn = (sent: Sent) => isAt(sent, at) && call!.test(sent.call);
  return call ? [{ what: `${key} ${name}`, user, at, isTold: true, isIn }] : [];
}

/** Once the app has the reply, only its end can make it forget that. */
function isSentNeedlessly({ traffic, kills, api }: ShiftPhone, deed: Deed): boolean {
  const tries = traffic.filter(({ at, method, url, body }) => {
    if (typeof body !== 'string' || url.endsWith('/feedbacks') || !body.startsWith('{')) return false;
    const { timeOffset = 0 } = JSON.parse(body) as { timeOffset?: number };
    return deed.isIn({ call: `${method} ${url.replace(api, '')}`, body, eventTime: at - timeOffset });
  });
  const answered = tries.findIndex(({ reply }) => reply?.includes('"status":100'));
  const again = answered < 0 ? undefined : tries.slice(answered).find(({ reply }) => reply === undefined);
  return !!again && !kills.some((time) => time >= tries[answered].at && time <= again.at);
}

function isAt({ eventTime }: Sent, at: number): boolean {
  return Math.abs(eventTime - at) < MOMENT_MS;
}

function isSame(walk: Walk | undefined, other: Walk | undefined): boolean {
  return !!walk && !!other && Math.abs(walk.began - other.began) < MOMENT_MS;
}
