/*
 * Describes cases with their jobs, comments, linked incidents and history, and builds two samples:
 * one well under way, and one just opened with nothing in it yet. Jobs live inside their case,
 * while people, sites and incidents are named by id. Times are worked out from the calendar, so
 * the samples look recent whenever the server starts.
 */
import type { Calendar } from 'server/company/Calendar';
import type { Change } from 'server/company/changes';
import type { Comment } from 'server/company/comments';
import { sites } from 'server/company/zones';

/**
 * A case and its jobs each have their own: 801 is started while one of its jobs is finished and
 * the other not begun.
 */
export type WorkStatus = 'NOT_STARTED' | 'STARTED' | 'PAUSED' | 'FINISHED';

export interface CaseJob {
  id: number;
  title: string;
  description: string;
  created: string;
  /**
   * Nothing here derives it, so it has to be kept in step by hand: job 8012 has 9:05, the time of
   * its comment, and the untouched 8011 repeats `created`.
   */
  lastChange: string;
  /**
   * Job 8011 was due yesterday at 18:00 and isn't started, so it is overdue from the start.
   */
  dueDate?: string;
  creatorId: number;
  editorId?: number;
  status: WorkStatus;
  comments: Comment[];
}

export interface Case {
  id: number;
  caseNumber: number;
  title: string;
  description: string;
  created: string;
  lastChange: string;
  creatorId: number;
  editorId?: number;
  status: WorkStatus;
  zoneId: number;
  jobs: CaseJob[];
  comments: Comment[];
  incidentIds: number[];
  history: Change[];
}

/**
 * `at` goes by the day and `ago` by the minute: with a start at 0:30, case 802 was opened at 23:30
 * the day before, still later than the last change of 801 at 16:40.
 */
export function cases(calendar: Calendar): Case[] {
  return [
    {
      id: 801,
      caseNumber: 2317,
      title: 'Zaun hinter Rampe 3 beschädigt',
      description: 'Loch von etwa einem Meter, vermutlich ein Rangierschaden.',
      created: calendar.at(-1, 7, 15),
      lastChange: calendar.at(-1, 16, 40),
      creatorId: 102,
      editorId: 101,
      status: 'STARTED',
      zoneId: sites.warehouse,
      jobs: [
        {
          id: 8011,
          title: 'Loch mit Bauzaun sichern',
          description: 'Elemente liegen am Lkw-Stellplatz.',
          created: calendar.at(-1, 7, 20),
          lastChange: calendar.at(-1, 7, 20),
          dueDate: calendar.at(-1, 18),
          creatorId: 102,
          editorId: 101,
          status: 'NOT_STARTED',
          comments: [],
        },
        {
          id: 8012,
          title: 'Schaden fotografieren',
          description: '',
          created: calendar.at(-1, 7, 22),
          lastChange: calendar.at(-1, 9, 5),
          creatorId: 102,
          editorId: 103,
          status: 'FINISHED',
          comments: [
            {
              id: 8911,
              authorId: 103,
              created: calendar.at(-1, 9, 5),
              message: 'Sechs Bilder, auch von innen.',
              replies: [],
            },
          ],
        },
      ],
      comments: [
        {
          id: 8901,
          authorId: 102,
          created: calendar.at(-1, 16, 40),
          message: 'Der Zaunbauer kommt am Freitag.',
          replies: [],
        },
      ],
      incidentIds: [6901],
      history: [
        {
          id: 8951,
          userId: 102,
          change_at: calendar.at(-1, 7, 30),
          changes: [
            { attribute: 'user', prev: null, new: { id: 101, firstName: 'Jonas', lastName: 'Brandt' } },
            { attribute: 'status', prev: 'NOT_STARTED', new: 'STARTED' },
          ],
        },
      ],
    },
    {
      id: 802,
      caseNumber: 2321,
      title: 'Fundsache: Schlüsselbund im Foyer',
      description: '',
      created: calendar.ago(60),
      lastChange: calendar.ago(60),
      creatorId: 103,
      editorId: 101,
      status: 'NOT_STARTED',
      zoneId: sites.headOffice,
      jobs: [],
      comments: [],
      incidentIds: [],
      history: [],
    },
  ];
}
