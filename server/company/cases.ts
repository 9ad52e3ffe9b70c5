import type { Calendar } from 'server/company/Calendar';
import type { Comment } from 'server/company/comments';
import { sites } from 'server/company/zones';

type WorkStatus = 'NOT_STARTED' | 'STARTED' | 'PAUSED' | 'FINISHED';

interface CaseJob {
  id: number;
  title: string;
  description: string;
  created: string;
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
}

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
          dueDate: calendar.at(0, 18),
          creatorId: 102,
          editorId: 101,
          status: 'NOT_STARTED',
          comments: [],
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
    },
    {
      id: 802,
      caseNumber: 2321,
      title: 'Fundsache: Schlüsselbund im Foyer',
      description: '',
      created: calendar.at(0, 6, 50),
      lastChange: calendar.at(0, 6, 50),
      creatorId: 103,
      editorId: 101,
      status: 'NOT_STARTED',
      zoneId: sites.headOffice,
      jobs: [],
      comments: [],
    },
  ];
}
