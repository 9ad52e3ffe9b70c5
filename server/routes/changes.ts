/*
 * Turns a history into records that name the user in place of his id.
 */
import type { Change } from 'server/company/changes';
import { byId, type Company } from 'server/company/Company';
import { person } from 'server/company/users';

export function changeRecords({ users }: Company, history: Change[]) {
  return history.map(({ userId, ...change }) => ({ ...change, user: person(byId(users, userId)) }));
}
