/*
 * Carries out what the office does for one guard and builds the push message about it. pushNews
 * picks the deed by its subject; the deed changes the company's data and returns a title and data,
 * which pushNews wraps with the publisher and the phone's token. The deeds for absences find
 * theirs with absenceOf and turn it into a record with pushed.
 */
import type { Absence } from 'server/company/absences';
import { byId, type Company } from 'server/company/Company';
import { person, SUPERVISOR_ID } from 'server/company/users';
import { Refusal } from 'server/http/Refusal';
import { absenceRecord } from 'server/routes/absences';
import { shiftCaseRecord } from 'server/routes/shifts';

/** What the push service brings to the phone with this token. */
export interface Push {
  token: string;
  /**
   * `data` is JSON in a string: the subject, the publisher and whatever the deed adds.
   */
  message: { data: string; gcm: { title: string; body: string } };
}

interface News {
  title: string;
  data: object;
}

/** What the office does for a guard, by the subject of the push message that tells him. Each does it for real. */
const deeds: Readonly<Record<string, (company: Company, userId: number, time: string) => News>> = {
  HAS_APPROVED_ABSENCE: (company, userId, time) => decide(company, userId, time, 'APPROVED', 'Abwesenheit genehmigt'),
  HAS_REJECTED_ABSENCE: (company, userId, time) => decide(company, userId, time, 'REJECTED', 'Abwesenheit abgelehnt'),
  HAS_CREATED_ABSENCE_COMMENT: (company, userId, created) => {
    const absence = absenceOf(company, userId);
    const message = 'Wer übernimmt deine Schlüssel?';
    absence.comments.push({ id: company.createId(), authorId: SUPERVISOR_ID, created, message, replies: [] });
    return { title: 'Kommentar zur Abwesenheit', data: { absence: pushed(company, absence) } };
  },
  SHIFT_WAS_ASSIGNED: (company, userId, time) => {
    // The times are compared as text, which is right only while both are ISO strings in UTC. The
    // list is complete before the guard is entered, so it still holds these shifts afterwards.
    const free = company.shiftCases.filter(({ start, userIds }) => start > time && !userIds.length);
    for (const { userIds } of free) userIds.push(userId);
    return { title: 'Neue Schichten', data: { shiftCases: free.map((one) => shiftCaseRecord(company, one)) } };
  },
};

/** Goes to the phone on which the guard has logged in last; nowhere when there is none. */
export function pushNews(company: Company, now: number, subject: string, username: string): Push | undefined {
  const user = company.users.find((one) => one.username === username);
  // hasOwn keeps inherited names such as "toString" from passing as a subject. Both checks come
  // before the deed, so a refusal here changes nothing.
  if (!user || !Object.hasOwn(deeds, subject)) throw new Refusal('REQUESTED_NOT_FOUND');
  const { title, data } = deeds[subject](company, user.id, new Date(now).toISOString());
  const publisher = person(byId(company.users, SUPERVISOR_ID));
  const token = company.messageTokens[user.id]?.token;
  const body = `Von ${publisher.firstName} ${publisher.lastName}`;
  // Without a token the deed stays done; only the message is dropped.
  return token
    ? { token, message: { data: JSON.stringify({ subject, publisher, ...data }), gcm: { title, body } } }
    : undefined;
}

function absenceOf({ absences }: Company, userId: number, status?: Absence['status']): Absence {
  // The one added last wins. Without a status, any absence of the guard will do.
  const absence = absences.filter((one) => one.userId === userId && (!status || one.status === status)).at(-1);
  if (!absence) throw new Refusal('REQUESTED_NOT_FOUND');
  return absence;
}

function decide(company: Company, userId: number, at: string, status: Absence['status'], title: string): News {
  const absence = absenceOf(company, userId, 'WAITING_FOR_APPROVAL');
  // Has to be noted before the assignment below overwrites the old status.
  const changes = [{ attribute: 'status', prev: absence.status, new: status }];
  absence.history.push({ id: company.createId(), userId: SUPERVISOR_ID, change_at: at, changes });
  Object.assign(absence, { status, decision: { at, userId: SUPERVISOR_ID } });
  return { title, data: { absence: pushed(company, absence) } };
}

/** With its type, and without the people who have to do with it. */
function pushed(company: Company, absence: Absence): object {
  const { entities: _, ...record } = absenceRecord(absence);
  // The type's id went away with the entities, so the whole type takes its place.
  return { ...record, type: byId(company.absenceTypes, absence.typeId) };
}
