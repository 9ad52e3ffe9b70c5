/*
 * Turns cases and jobs into labelled rows for a `FactList`. `caseFacts` and `jobFacts` set the
 * order of the rows and leave the formatting of names, dates and statuses to shared helpers.
 * `isOverdue` is exported as well, so that the list of jobs and the facts judge a due date by the
 * same rule.
 */
import { addIcons } from 'ionicons';
import { globeOutline, homeOutline, peopleOutline, starOutline } from 'ionicons/icons';
import type { Case } from 'core/module/cases/Case';
import type { CaseOrJob } from 'core/module/cases/CaseDAO';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { Status } from 'core/module/status/Status';
import { dateAndTime } from 'core/utils/filters/DateAndTimePipe';
import { dateFilter } from 'core/utils/filters/DateFilterPipe';
import { translateStatus } from 'core/utils/filters/TranslateStatusPipe';
import { userName } from 'core/utils/filters/UserNamePipe';
import { dayjs } from 'core/utils/helpers/dayjs';
import { type Fact, fact } from 'core/utils/lists/FactList';
import { translate } from 'core/utils/translation/translate';

addIcons({ globeOutline, homeOutline, peopleOutline, starOutline });

/** What changes so soon after the beginning belongs to it. */
const BEGINNING_S = 120_000;

/**
 * A group of a type that isn't listed here is still shown, only without an icon.
 */
const GROUP_ICONS: Readonly<Record<string, string>> = {
  portalgroup: 'home-outline',
  client: 'home-outline',
  buildings: 'globe-outline',
  zone: 'globe-outline',
  branch: 'star-outline',
  customer: 'people-outline',
};

export function caseFacts(entry: Case): Fact[] {
  // The default covers a case without assignment, for which the last row then has no lines.
  const { number, name, assignment = [] } = entry;
  return [
    fact('CASE', `#${number} - ${name}`),
    fact('DESCRIPTION', entry.description),
    fact('STATUS', translateStatus(entry.status)),
    fact('CREATOR', userName(entry.author)),
    fact('EDITOR', userName(entry.owner)),
    fact('CREATED', dateAndTime(entry.created)),
    fact('LAST_CHANGE', lastChange(entry)),
    { label: 'ASSIGNMENT', lines: assignment.map((group) => ({ text: group.name, icon: GROUP_ICONS[group.type] })) },
  ];
}

export function jobFacts(job: CaseJob): Fact[] {
  return [
    fact('JOB', job.name),
    fact('DESCRIPTION', job.description),
    fact('CREATOR', userName(job.author)),
    fact('EDITOR', userName(job.owner)),
    fact('STATUS', translateStatus(job.status)),
    dueDate(job),
    fact('CREATED', dateAndTime(job.created)),
    fact('LAST_CHANGE', lastChange(job)),
  ];
}

/** From the day after. */
export function isOverdue({ dueDate, status }: CaseJob): boolean {
  // ISO days sort as text in the order of the calendar, so no parsing is needed. With "2024-05-06"
  // due, the job isn't overdue on that day, as the texts are equal, but is on "2024-05-07". A
  // finished job or one without a date never is.
  return !!dueDate && status !== Status.FINISHED && dueDate < dayjs().format('YYYY-MM-DD');
}

/**
 * The warning is added as a further line in a new array, so the date stays visible and the lines
 * from `fact` aren't altered.
 */
function dueDate(job: CaseJob): Fact {
  const { label, lines } = fact('DUE_DATE', dateFilter(job.dueDate));
  return {
    label,
    lines: isOverdue(job) ? [...lines, { text: translate('DUE_DATE_EXPIRED'), colour: 'energized' }] : lines,
  };
}

function lastChange({ createdUnix = 0, lastChangeUnix = 0, lastChange: date }: CaseOrJob): string | undefined {
  return lastChangeUnix - createdUnix > BEGINNING_S ? dateAndTime(date) : undefined;
}
