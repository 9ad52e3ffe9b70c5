/*
 * Holds the state of the demo company in memory, where records refer to each other by id. Lists
 * that need no calendar are filled as fields; the constructor then fills the others from one
 * calendar, so that they all lie around the same moment. Further lists and tables start empty.
 * `byId` finds a record in a list, and `createId` gives out ids for new ones.
 */
import { absences, absenceTypes } from 'server/company/absences';
import { Calendar } from 'server/company/Calendar';
import { cases } from 'server/company/cases';
import { checkpoints, spareBeacons } from 'server/company/checkpoints';
import { siteTimes, workTimes } from 'server/company/clockedTimes';
import { deviceSettings, usualDeviceSettings, type DeviceSettings } from 'server/company/deviceSettings';
import { files } from 'server/company/files';
import { forms } from 'server/company/forms';
import { incidents, incidentTypes } from 'server/company/incidents';
import { jobCases } from 'server/company/jobCases';
import { jobs } from 'server/company/jobs';
import { keyCases, keys } from 'server/company/keys';
import { languages } from 'server/company/languages';
import { memos } from 'server/company/memos';
import { passwordRule } from 'server/company/passwordRule';
import type { Alarm, DeviceStatus, Feedback, Position, Scan } from 'server/company/reports';
import { shiftCases, shifts, swapRequests } from 'server/company/shifts';
import { tourCases, tours } from 'server/company/tours';
import { employees } from 'server/company/users';
import { customers, zones } from 'server/company/zones';
import { Refusal } from 'server/http/Refusal';

/** The demo company: a security company in Kassel. Everything in it may be changed by routes and tests. */
export class Company {
  readonly id = 1;
  readonly name = 'Fuldawacht Sicherheitsdienst GmbH';

  /**
   * `readonly` only ties the field to its list; records can still be added, changed and removed.
   */
  readonly users = employees();
  readonly customers = customers();
  readonly zones = zones();
  readonly checkpoints = checkpoints();
  readonly spareBeacons = spareBeacons();
  readonly jobs = jobs();
  readonly forms = forms();
  readonly keys = keys();
  readonly files = files();
  readonly tours = tours();
  readonly languages = languages();
  readonly incidentTypes = incidentTypes();
  readonly absenceTypes = absenceTypes();
  readonly shifts = shifts();
  readonly passwordRule = passwordRule();
  readonly deviceSettings = deviceSettings();

  /**
   * These take their types from the assignments in the constructor, so each of them has to be set
   * there.
   */
  readonly jobCases;
  readonly tourCases;
  readonly incidents;
  readonly memos;
  readonly absences;
  readonly cases;
  readonly keyCases;
  readonly shiftCases;
  readonly swapRequests;
  readonly workTimes;
  readonly siteTimes;

  readonly alarms: Alarm[] = [];
  readonly positions: Position[] = [];
  readonly scans: Scan[] = [];
  readonly feedbacks: Feedback[] = [];
  readonly deviceStatuses: DeviceStatus[] = [];
  /** Push tokens by user id. */
  readonly messageTokens: Record<number, { token: string; language?: string }> = {};
  /** When each lone worker on duty gave the last sign of life, by user id, in ms since 1970. */
  readonly lastActivity: Record<number, number> = {};
  /** The site that each user works on, by user id. */
  readonly siteOfUser: Record<number, number> = {};

  /**
   * One counter, whatever the kind of record: the first new id is 100001. Ids written into the
   * data have to stay at or below 100000, as 981 and 9812 do, or a new one could meet them.
   */
  private lastId = 100_000;

  constructor(now: number) {
    const calendar = new Calendar(now);
    this.jobCases = jobCases(calendar);
    this.tourCases = tourCases(calendar);
    this.incidents = incidents(calendar);
    this.memos = memos(calendar);
    this.absences = absences(calendar);
    this.cases = cases(calendar);
    this.keyCases = keyCases(calendar);
    this.shiftCases = shiftCases(calendar);
    this.swapRequests = swapRequests(calendar);
    this.workTimes = workTimes(calendar);
    this.siteTimes = siteTimes(calendar);
  }

  createId(): number {
    return ++this.lastId;
  }

  /**
   * A user without an entry gets the usual settings, and this doesn't enter them in
   * `deviceSettings`.
   */
  settingsOf(userId: number): DeviceSettings {
    return this.deviceSettings[userId] ?? usualDeviceSettings();
  }
}

/** The record with this id; a request for one that doesn't exist is refused. */
export function byId<T extends { id: number }>(records: T[], id: number | undefined): T {
  // An undefined id matches nothing, since every record has a number, and ends in the refusal too.
  // What is found is the record itself and no copy, so changes to it show in the list.
  const record = records.find((one) => one.id === id);
  if (!record) throw new Refusal('REQUESTED_NOT_FOUND');
  return record;
}
