/*
 * Supplies the notices that the office sends to guards, together with who has opened, confirmed
 * and last seen them. newMemo() turns a few given fields into a whole memo, and memos() uses it
 * for a set of different states, from unread to confirmed. The reading state is kept in the memo
 * itself, keyed by user id, so a user without an entry has not done it yet. All dates hang on the
 * calendar passed in.
 */
import type { Calendar } from 'server/company/Calendar';
import type { Comment } from 'server/company/comments';
import { SUPERVISOR_ID } from 'server/company/users';
import { sites } from 'server/company/zones';

export interface Memo {
  id: number;
  version_id: number;
  title: string;
  /** HTML, as written in the portal. */
  message: string;
  requires_confirmation: boolean;
  comments_allowed: boolean;
  authorId: number;
  /** The sites and customers that it concerns; none: everybody. */
  groupIds: number[];
  publishDate: string;
  /**
   * Either end may be missing. Memo 702 has both and is relevant for 30 days, from two days ago to
   * 28 days ahead.
   */
  relevant?: { from?: string; to?: string };
  /** When each user opened and confirmed it, by user id. */
  opened: Record<number, string>;
  /**
   * Matters where requires_confirmation is set: user 101 opened memo 705 at 22:00 and confirmed it
   * at 22:01, while 701 still waits for everybody.
   */
  confirmed: Record<number, string>;
  /** When each user last looked at it. */
  seen: Record<number, string>;
  comments: Comment[];
}

/** Nobody has read it yet. */
export function newMemo(memo: Pick<Memo, 'id' | 'title' | 'message' | 'publishDate'> & Partial<Memo>): Memo {
  // The given memo is spread last, so its fields win over these defaults, even one that is passed
  // as undefined. The version is derived from the id, 701 giving 7011. The empty arrays and
  // records are made anew on each call; shared ones would let a reader of one memo show up in the
  // others.
  return {
    version_id: memo.id * 10 + 1,
    requires_confirmation: false,
    comments_allowed: true,
    authorId: SUPERVISOR_ID,
    groupIds: [],
    opened: {},
    confirmed: {},
    seen: {},
    comments: [],
    ...memo,
  };
}

export function memos(calendar: Calendar): Memo[] {
  // Memo 704 has a comment from yesterday at 23:15, later than user 101 last looked three days
  // ago, so there is something new in it for him. Memo 703 names no groups and so goes to
  // everybody, and takes no comments. File 931 is attached to 702, so keep that id.
  return [
    newMemo({
      id: 701,
      title: 'Neuer Schließzylinder am Haupttor',
      message: '<p>Seit heute gilt am Haupttor <b>Schlüssel 12</b>. Schlüssel 3 bitte bei Katrin abgeben.</p>',
      requires_confirmation: true,
      groupIds: [sites.warehouse],
      publishDate: calendar.ago(90),
    }),
    newMemo({
      id: 702,
      title: 'Glätte auf dem Lkw-Stellplatz',
      message: '<p>Bei Frost nur mit Stollenschuhen. Streugut steht neben der Pforte.</p>',
      groupIds: [sites.warehouse],
      publishDate: calendar.at(-2, 14, 10),
      relevant: { from: calendar.at(-2, 12), to: calendar.at(28, 12) },
      opened: { 103: calendar.at(-2, 22, 3) },
      comments: [
        {
          id: 7901,
          authorId: 103,
          created: calendar.at(-2, 22, 8),
          message: 'Streugut ist fast leer.',
          replies: [
            { id: 7902, authorId: 102, created: calendar.at(-1, 8, 20), message: 'Ist nachbestellt.', replies: [] },
          ],
        },
      ],
    }),
    newMemo({
      id: 703,
      title: 'Sommerfest der Fuldawacht',
      message: '<p>Wir feiern am letzten Samstag im Juli. Wer Dienst hat, bekommt etwas vorbeigebracht.</p>',
      comments_allowed: false,
      publishDate: calendar.at(-9, 9, 0),
    }),
    newMemo({
      id: 704,
      title: 'Besucher nur noch mit Ausweis',
      message:
        '<p>Ab sofort gilt an allen Toren:</p><ul><li>Name und Firma ins Besucherbuch</li><li>Ausweis zeigen lassen</li>' +
        '<li>Warnweste ausgeben</li></ul><p>Die ganze Anweisung steht <a href="https://portal.fuldawacht.example/besucher">im Portal</a>.</p>',
      groupIds: [10],
      publishDate: calendar.at(-3, 10, 45),
      opened: { 101: calendar.at(-3, 21, 50) },
      seen: { 101: calendar.at(-3, 21, 50) },
      comments: [
        {
          id: 7903,
          authorId: 103,
          created: calendar.at(-1, 23, 15),
          message: 'Wo liegen neue Warnwesten?',
          replies: [],
        },
      ],
    }),
    newMemo({
      id: 705,
      title: 'Alarmanlage: Code geändert',
      message: '<p>Den neuen Code gibt es nur mündlich in der Leitstelle.</p>',
      requires_confirmation: true,
      groupIds: [sites.headOffice],
      publishDate: calendar.at(-5, 16, 30),
      opened: { 101: calendar.at(-5, 22, 0) },
      confirmed: { 101: calendar.at(-5, 22, 1) },
      seen: { 101: calendar.at(-5, 22, 0) },
    }),
    newMemo({
      id: 706,
      title: 'Rampe 4 bleibt bis Monatsende gesperrt',
      message: '<p>Bitte beim Rundgang prüfen, ob die Absperrung steht.</p>',
      groupIds: [sites.warehouse, sites.transshipment],
      publishDate: calendar.at(-7, 7, 15),
      opened: { 101: calendar.at(-7, 21, 40) },
      seen: { 101: calendar.at(-7, 21, 40) },
    }),
  ];
}
