/*
 * Supplies the tours, which are ordered lists of points to visit, and one walk that is under way.
 * A tour point adds a text, directions and an order rule to a checkpoint, which it names by id. A
 * tour case records a walk and has its own entry for each point, visited or not. Shifts refer to
 * tours by id, and the case repeats the point ids of tour 301, so these have to change together.
 */
import type { Calendar } from 'server/company/Calendar';
import type { Schedule } from 'server/company/Schedule';
import { sites } from 'server/company/zones';
import type { Upload } from 'server/http/Upload';

export interface TourPoint {
  id: number;
  name: string;
  description: string;
  checkpointId: number;
  flexibleOrder: boolean;
  directions: { next: string; previous: string };
}

export interface Tour {
  id: number;
  name: string;
  description: string;
  make_flexible_order_required: boolean;
  /** In minutes. */
  minDuration?: number;
  forceMinDuration?: boolean;
  informMinDuration?: boolean;
  maxDuration?: number;
  informMaxDuration?: boolean;
  zoneIds: number[];
  points: TourPoint[];
  schedule?: Schedule;
}

interface TourPointCase {
  id: number;
  tourPointId: number;
  visited: boolean;
  /** Time of the visit. */
  created?: string;
  position?: Record<string, unknown>;
  /** In place of a scan. */
  photo?: Upload;
}

type TourCaseStatus = 'started' | 'paused' | 'finished' | 'aborted';

/** One walk of a tour. */
export interface TourCase {
  id: number;
  tourId: number;
  /**
   * A tour may cover several zones; this is the one where the walk takes place.
   */
  zoneId: number;
  userId: number;
  status: TourCaseStatus;
  created: string;
  /**
   * A break without an end is still going on.
   */
  breaks: { start: string; end?: string }[];
  points: TourPointCase[];
  reason?: string;
  notes?: string;
}

/**
 * The fields in more replace the defaults whole and are not merged: whoever gives directions has
 * to give next and previous, even if one stays blank.
 */
const point = (id: number, name: string, checkpointId: number, more: Partial<TourPoint> = {}): TourPoint => ({
  id,
  name,
  description: '',
  checkpointId,
  flexibleOrder: true,
  directions: { next: '', previous: '' },
  ...more,
});
/**
 * For points that have to be visited in their place in the list, as all three of tour 303.
 */
const fixed = { flexibleOrder: false };

export function tours(): Tour[] {
  return [
    {
      id: 301,
      name: 'Nachtrundgang Zentrallager',
      description: 'Alle zwei Stunden zwischen 22 und 6 Uhr',
      make_flexible_order_required: false,
      zoneIds: [sites.warehouse],
      points: [
        point(3011, 'Haupttor', 1101, {
          description: 'Riegel oben und unten; nach 20 Uhr muss das Tor verschlossen sein.',
          directions: { next: 'Am Zaun entlang nach links\nbis zur grauen Tür', previous: '' },
        }),
        point(3012, 'Brandmeldezentrale', 1102),
        point(3013, 'Gefahrstofflager', 1103, { directions: { next: 'Durch Gang 7 zurück', previous: '' } }),
        point(3014, 'Hochregal, Gang 7', 1104),
        point(3015, 'Lkw-Stellplatz', 1105),
      ],
    },
    {
      id: 302,
      name: 'Kontrollgang Umschlaghalle',
      description: '',
      make_flexible_order_required: false,
      zoneIds: [sites.transshipment],
      schedule: { everyMinutes: 240, openMinutes: 230, amount: 1 },
      points: [point(3021, 'Pforte', 1201), point(3022, 'Kühlhalle', 1202), point(3023, 'Verladerampe', 1203)],
    },
    {
      id: 303,
      name: 'Schließrunde Verwaltung',
      description: 'Von oben nach unten, Licht aus',
      make_flexible_order_required: true,
      minDuration: 10,
      informMinDuration: true,
      maxDuration: 30,
      informMaxDuration: true,
      zoneIds: [sites.headOffice],
      points: [
        point(3031, 'Dachterrasse', 2103, fixed),
        point(3032, 'Serverraum', 2102, fixed),
        point(3033, 'Haupteingang', 2101, fixed),
      ],
    },
  ];
}

export function tourCases(calendar: Calendar): TourCase[] {
  // The walk began at 95 back, and the first two points were visited at 90 and 82 back, so 3013
  // comes next. For the other three the condition is false and the spread adds nothing, which
  // leaves them without created. The ids run from 39011 to 39015, one for each point of tour 301;
  // a point added there needs an entry here too.
  return [
    {
      id: 3901,
      tourId: 301,
      zoneId: sites.warehouse,
      userId: 103,
      status: 'started',
      created: calendar.ago(95),
      breaks: [],
      points: [3011, 3012, 3013, 3014, 3015].map((tourPointId, index) => ({
        id: 39011 + index,
        tourPointId,
        visited: index < 2,
        ...(index < 2 && { created: calendar.ago(90 - index * 8) }),
      })),
    },
  ];
}
