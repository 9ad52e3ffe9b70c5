/*
 * Writes a memo from the control centre, or a comment on one. Both store their work in the
 * company's data and return the memo's id for the event, the second with the comment besides.
 */
import { byId, type Company } from 'server/company/Company';
import { newMemo } from 'server/company/memos';
import { person, SUPERVISOR_ID } from 'server/company/users';

export function writeMemo(company: Company, now: number): { id: number } {
  const memo = newMemo({
    id: company.createId(),
    title: 'Nachricht aus der Zentrale',
    message: '<p>Bitte beim nächsten Rundgang das <b>Nordtor</b> prüfen.</p>',
    requires_confirmation: true,
    publishDate: new Date(now).toISOString(),
  });
  // Has to go to the front: commentOnMemo takes the first memo for the latest.
  company.memos.unshift(memo);
  return { id: memo.id };
}

/** On the latest memo. */
export function commentOnMemo(company: Company, now: number) {
  const [memo] = company.memos;
  const id = company.createId();
  const message = 'Das Nordtor klemmt, bitte kräftig ziehen.';
  memo.comments.push({ id, authorId: SUPERVISOR_ID, created: new Date(now).toISOString(), message, replies: [] });
  return { id: memo.id, comment: { id, message, user: person(byId(company.users, SUPERVISOR_ID)) } };
}
