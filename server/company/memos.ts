import type { Calendar } from 'server/company/Calendar';
import type { Comment } from 'server/company/comments';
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
  /** The sites that it concerns; none: everybody. */
  zoneIds: number[];
  publishDate: string;
  /** When each user opened and confirmed it, by user id. */
  opened: Record<number, string>;
  confirmed: Record<number, string>;
  comments: Comment[];
}

export function memos(calendar: Calendar): Memo[] {
  return [
    {
      id: 701,
      version_id: 7011,
      title: 'Neuer Schließzylinder am Haupttor',
      message: '<p>Seit heute gilt am Haupttor <b>Schlüssel 12</b>. Schlüssel 3 bitte bei Katrin abgeben.</p>',
      requires_confirmation: true,
      comments_allowed: true,
      authorId: 102,
      zoneIds: [sites.warehouse],
      publishDate: calendar.at(0, 5, 30),
      opened: {},
      confirmed: {},
      comments: [],
    },
    {
      id: 702,
      version_id: 7022,
      title: 'Glätte auf dem Lkw-Stellplatz',
      message: '<p>Bei Frost nur mit Stollenschuhen. Streugut steht neben der Pforte.</p>',
      requires_confirmation: false,
      comments_allowed: true,
      authorId: 102,
      zoneIds: [sites.warehouse],
      publishDate: calendar.at(-2, 14, 10),
      opened: { 103: calendar.at(-2, 22, 3) },
      confirmed: {},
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
    },
    {
      id: 703,
      version_id: 7031,
      title: 'Sommerfest der Fuldawacht',
      message: '<p>Wir feiern am letzten Samstag im Juli. Wer Dienst hat, bekommt etwas vorbeigebracht.</p>',
      requires_confirmation: false,
      comments_allowed: false,
      authorId: 102,
      zoneIds: [],
      publishDate: calendar.at(-9, 9, 0),
      opened: {},
      confirmed: {},
      comments: [],
    },
  ];
}
