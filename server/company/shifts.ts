/*
 * Supplies the duty plan in three layers: shifts say what is to be done, shift cases put them on
 * days with people, and swap requests ask to give such a day away. Each layer points to the one
 * before by id. The days are relative to the calendar, so the plan reaches from yesterday to six
 * days ahead.
 */
import type { Calendar } from 'server/company/Calendar';
import { sites } from 'server/company/zones';

/** The plan behind the single days: what is to be done on such a shift. */
export interface Shift {
  id: number;
  name: string;
  notes: string;
  zoneId: number;
  tourIds: number[];
  jobIds: number[];
}

/** One day of a shift. */
export interface ShiftCase {
  id: number;
  shiftId: number;
  start: string;
  end: string;
  notes?: string;
  /**
   * May exceed the number of userIds, which leaves places open: 2004 needs two and has one, 2009
   * has nobody.
   */
  required_workers: number;
  userIds: number[];
  applications: { id: number; userId: number; status: string }[];
}

/** Somebody wants to give a shift away: to a colleague, or to whoever applies. */
export interface SwapRequest {
  id: number;
  shiftCaseId: number;
  userId: number;
  toUserId?: number;
  /** Of the office, which decides. */
  editorId?: number;
  applicantIds: number[];
  reason: string;
  created: string;
  status: 'PROPOSED' | 'PENDING' | 'ACCEPTED' | 'REJECTED';
}

export function shifts(): Shift[] {
  return [
    {
      id: 201,
      name: 'Tagdienst Zentrallager',
      notes: 'Übergabe an der Pforte',
      zoneId: sites.warehouse,
      tourIds: [],
      jobIds: [401, 402],
    },
    {
      id: 202,
      name: 'Nachtdienst Zentrallager',
      notes: 'Funkgerät 4 mitnehmen',
      zoneId: sites.warehouse,
      tourIds: [301],
      jobIds: [402],
    },
    { id: 203, name: 'Schließdienst Verwaltung', notes: '', zoneId: sites.headOffice, tourIds: [303], jobIds: [404] },
  ];
}

export function shiftCases(calendar: Calendar): ShiftCase[] {
  // Takes what is fixed for a shift first and returns a function for its single days. Each case
  // gets its own applications array, so applying for one does not touch another.
  const planned =
    (shiftId: number, from: number, to: number, required_workers: number) =>
    (id: number, days: number, ...userIds: number[]): ShiftCase => ({
      id,
      shiftId,
      start: calendar.at(days, from),
      end: calendar.at(days, to),
      required_workers,
      userIds,
      applications: [],
    });
  const day = planned(201, 6, 18, 1);
  // Hours run on past midnight: 30 means 6 o'clock the next morning, so calendar.at has to carry
  // them over.
  const night = planned(202, 18, 30, 2);
  const closing = planned(203, 18, 20, 1);
  return [
    day(2001, -1, 101),
    night(2002, -1, 103, 104),
    day(2003, 0, 101),
    night(2004, 0, 103),
    closing(2005, 0, 104),
    day(2006, 1, 101),
    night(2007, 2, 101, 103),
    closing(2008, 3, 101),
    night(2009, 5),
    night(2010, 4, 103, 104),
    closing(2011, 4, 104),
    closing(2012, 6),
  ];
}

export function swapRequests(calendar: Calendar): SwapRequest[] {
  const [brandt, nowak, yildiz] = [101, 103, 104];
  // The user has to be on the shift he gives away: 103 is on 2010 and 104 on 2011. The first
  // request names a colleague, the second has no toUserId and is open to applicants.
  return [
    {
      id: 2101,
      shiftCaseId: 2010,
      userId: nowak,
      toUserId: brandt,
      applicantIds: [],
      reason: 'Elternabend in der Schule',
      created: calendar.ago(300),
      status: 'PROPOSED',
    },
    {
      id: 2102,
      shiftCaseId: 2011,
      userId: yildiz,
      applicantIds: [],
      reason: 'Umzug',
      created: calendar.ago(90),
      status: 'PENDING',
    },
  ];
}
