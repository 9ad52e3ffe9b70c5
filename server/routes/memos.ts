/*
 * Lists memos for a user and records that he opened, confirmed or commented on them. The handlers
 * for a single memo go through memoOf, which refuses one that is not meant for him; opening and
 * confirming also pass currentVersion. The marks are kept in the memo itself, keyed by user id,
 * and the list reads them back to show his state and to count new comments.
 */
import { byId, type Company } from 'server/company/Company';
import type { Memo } from 'server/company/memos';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { commentRecords, writeComment } from 'server/routes/comments';

const routes: Omit<Route, 'permission'>[] = [
  { method: 'GET', path: 'memos', handle: listMemos },
  { method: 'POST', path: 'memo/:memoId/version/:versionId/open', handle: open },
  { method: 'POST', path: 'memo/:memoId/version/:versionId/confirm', handle: confirm },
  { method: 'GET', path: 'memo/:memoId/comments', handle: listComments },
  { method: 'POST', path: 'memo/:memoId/comments', handle: comment },
];

/**
 * The permission is put on all routes in one place, and the Omit type above keeps a route from
 * setting its own.
 */
export const memoRoutes: Route[] = routes.map((route) => ({ ...route, permission: 'app.memos' }));

export function memoOf(call: Call): Memo {
  const memo = byId(call.company.memos, call.id('memoId'));
  if (!concerns(call, memo)) throw new Refusal('NOT_ALLOWED');
  return memo;
}

function concerns({ company, user }: Call, { groupIds }: Memo): boolean {
  // A memo without groups is for everybody, even for a user without sites.
  return !groupIds.length || user.zoneIds.some((id) => isFor(company, groupIds, id));
}

/** A site is meant by its own id, and by that of its customer. */
function isFor(company: Company, groupIds: number[], zoneId: number): boolean {
  return groupIds.includes(zoneId) || groupIds.includes(byId(company.zones, zoneId).customerId);
}

/** The newest first, one page at a time. */
function listMemos(call: Call) {
  const { company, query } = call;
  const [zoneId, search = ''] = [query.number('zoneId'), query.text('q')];
  // filter makes a new array, so the sort leaves the order of the company's memos alone.
  const found = company.memos
    .filter((memo) => concerns(call, memo) && memo.title.includes(search))
    .filter(({ groupIds }) => zoneId === undefined || isFor(company, groupIds, zoneId))
    .sort((a, b) => b.publishDate.localeCompare(a.publishDate));
  // Pages count from 1: page 2 with 5 a page becomes slice(5, 10), the sixth to the tenth memo.
  // The amount is that of all pages.
  const [page, size] = [query.number('page') ?? 1, query.number('result') ?? 5];
  return {
    amount: found.length,
    memos: found.slice((page - 1) * size, page * size).map((memo) => memoRecord(call, memo)),
    entities: {
      users: Object.fromEntries(company.users.map((user) => [user.id, person(user)])),
      groups: groups(company),
    },
  };
}

function memoRecord({ company, user }: Call, memo: Memo) {
  // The marks of all users are taken out of the rest here, so that only the caller's own entries
  // go into the record.
  const { authorId, groupIds, publishDate, opened, confirmed, seen, comments, ...rest } = memo;
  // Replies count as much as the comments they belong to.
  const all = comments.flatMap((one) => [one, ...one.replies]);
  // What the user wrote himself is never news to him.
  const news = all.filter((one) => one.authorId !== user.id && one.created > (seen[user.id] ?? ''));
  return {
    ...rest,
    author: authorId,
    references: { groups: groupIds.length ? groupIds : [company.id] },
    meta: { publishDate, user: { opened: opened[user.id] ?? null, confirmed: confirmed[user.id] ?? null } },
    activity: news.length ? [{ type: 'comment', amount: news.length }] : [],
  };
}

/**
 * Builds a lookup by id, in which each customer and zone points to its parent. Clients, customers
 * and zones share the keys, so their ids must differ: of two equal ones the later entry would
 * replace the earlier.
 */
function groups({ id, name, customers, zones }: Company) {
  return Object.fromEntries(
    [
      { id, name, type: 'client' },
      ...customers.map((customer) => ({ ...customer, type: 'customer', parent_group_id: id })),
      ...zones.map((zone) => ({ id: zone.id, name: zone.name, type: 'zone', parent_group_id: zone.customerId })),
    ].map((group) => [group.id, group]),
  );
}

/** An older version is gone: nobody can have read it now. */
function currentVersion(call: Call): Memo {
  const memo = memoOf(call);
  if (memo.version_id !== call.id('versionId')) throw new Refusal('REQUESTED_NOT_FOUND');
  return memo;
}

function open(call: Call): null {
  const { opened, seen } = currentVersion(call);
  // The first opening stays, while seen moves on each time, so that comments written before now
  // stop counting as new.
  opened[call.user.id] ??= call.time;
  seen[call.user.id] = call.time;
  return null;
}

function confirm(call: Call): null {
  // Confirming again keeps the first time.
  currentVersion(call).confirmed[call.user.id] ??= call.time;
  return null;
}

function listComments(call: Call) {
  return commentRecords(call.company, memoOf(call).comments);
}

function comment(call: Call): { createId: number } {
  const memo = memoOf(call);
  // Only writing is refused; comments that are there can still be listed.
  if (!memo.comments_allowed) throw new Refusal('NOT_ALLOWED');
  return writeComment(call, memo.comments);
}
