/*
 * Describes the kinds of leave and the absences that use them, and builds the samples of both. An
 * absence names its kind by `typeId`, so the ids 971 to 974 have to agree between the two
 * functions. The absences all belong to user 101 and move with the calendar's day.
 */
import type { Calendar } from 'server/company/Calendar';
import type { Change } from 'server/company/changes';
import type { Comment } from 'server/company/comments';

export interface AbsenceType {
  id: number;
  name: string;
  paid: boolean;
  active: boolean;
  /**
   * Where this is false, an absence can be approved without a `decision`, as 983 is.
   */
  requiresApproval: boolean;
  color: string;
  category: { name: 'ILLNESS' | 'VACATION' | 'OTHER' };
}

export interface Absence {
  id: number;
  userId: number;
  typeId: number;
  /** Of whole days the first and the last, each as its midnight in the guard's own time; else an instant in UTC. */
  start: string;
  /**
   * The last day counts: from day 28 to day 34 makes seven days, and an equal start and end makes
   * one.
   */
  end: string;
  /**
   * Has to fit how the two times were made: `midnight` gives a text without a zone for true, `at`
   * a UTC instant for false.
   */
  whole_day: boolean;
  notes: string;
  status: 'WAITING_FOR_APPROVAL' | 'APPROVED' | 'REJECTED' | 'DELETED';
  created: string;
  /** Who has approved or rejected it. */
  decision?: { at: string; userId: number };
  comments: Comment[];
  history: Change[];
}

/** Days of leave in a year, for everybody. */
export const LEAVE_DAYS = 30;

export function absenceTypes(): AbsenceType[] {
  // Spread first in each entry, so that what follows wins: 972 needs no approval, and 974 is
  // unpaid.
  const common = { paid: true, active: true, requiresApproval: true };
  return [
    { ...common, id: 971, name: 'Urlaub', color: '#17653A', category: { name: 'VACATION' } },
    { ...common, id: 972, name: 'Krankheit', color: '#A3241D', requiresApproval: false, category: { name: 'ILLNESS' } },
    { ...common, id: 973, name: 'Freizeitausgleich', color: '#99FF66', category: { name: 'OTHER' } },
    { ...common, id: 974, name: 'Unbezahlter Urlaub', color: '#484D59', paid: false, category: { name: 'OTHER' } },
  ];
}

/**
 * Days count from the calendar's today, negative ones back: on the 20th, `at(-12, 19, 4)` is the
 * 8th at 19:04 local time, written in UTC.
 */
export function absences(calendar: Calendar): Absence[] {
  const common = { userId: 101, whole_day: true, notes: '', comments: [], history: [] };
  return [
    {
      ...common,
      id: 981,
      typeId: 971,
      start: calendar.midnight(28),
      end: calendar.midnight(34),
      notes: 'Eine Woche Nordsee',
      status: 'APPROVED',
      created: calendar.at(-12, 19, 4),
      decision: { at: calendar.at(-11, 8, 30), userId: 102 },
      comments: [
        {
          id: 9811,
          authorId: 102,
          created: calendar.at(-11, 8, 31),
          message: 'Frau Nowak übernimmt deine Nächte.',
          replies: [],
        },
      ],
      history: [
        {
          id: 9812,
          userId: 102,
          change_at: calendar.at(-11, 8, 30),
          changes: [{ attribute: 'status', prev: 'WAITING_FOR_APPROVAL', new: 'APPROVED' }],
        },
      ],
    },
    {
      ...common,
      id: 982,
      typeId: 973,
      start: calendar.at(9, 13),
      end: calendar.at(9, 17),
      whole_day: false,
      notes: 'Termin beim Bürgeramt',
      status: 'WAITING_FOR_APPROVAL',
      created: calendar.at(-1, 20, 15),
    },
    {
      ...common,
      id: 983,
      typeId: 972,
      start: calendar.midnight(-40),
      end: calendar.midnight(-38),
      status: 'APPROVED',
      created: calendar.at(-40, 5, 50),
    },
    {
      ...common,
      id: 984,
      typeId: 971,
      start: calendar.midnight(-20),
      end: calendar.midnight(-20),
      status: 'REJECTED',
      created: calendar.at(-30, 12),
      decision: { at: calendar.at(-29, 9), userId: 102 },
    },
  ];
}
