import { byId } from 'server/company/Company';
import type { Memo } from 'server/company/memos';
import type { Call } from 'server/http/Call';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { commentRecords, writeComment } from 'server/routes/comments';

export const memoRoutes: Route[] = [
  { method: 'POST', path: 'memo/:memoId/version/:versionId/open', permission: 'app.memos', handle: open },
  { method: 'POST', path: 'memo/:memoId/version/:versionId/confirm', permission: 'app.memos', handle: confirm },
  { method: 'GET', path: 'memo/:memoId/comments', permission: 'app.memos', handle: listComments },
  { method: 'POST', path: 'memo/:memoId/comments', permission: 'app.memos', handle: comment },
];

export function memoOf(call: Call): Memo {
  const memo = byId(call.company.memos, call.id('memoId'));
  const concerns = !memo.zoneIds.length || memo.zoneIds.some((id) => call.user.zoneIds.includes(id));
  if (!concerns) throw new Refusal('NOT_ALLOWED');
  return memo;
}

/** An older version is gone: nobody can have read it now. */
function currentVersion(call: Call): Memo {
  const memo = memoOf(call);
  if (memo.version_id !== call.id('versionId')) throw new Refusal('REQUESTED_NOT_FOUND');
  return memo;
}

function open(call: Call): null {
  currentVersion(call).opened[call.user.id] ??= call.time;
  return null;
}

function confirm(call: Call): null {
  currentVersion(call).confirmed[call.user.id] ??= call.time;
  return null;
}

function listComments(call: Call) {
  return commentRecords(call.company, memoOf(call).comments);
}

function comment(call: Call): { createId: number } {
  const memo = memoOf(call);
  if (!memo.comments_allowed) throw new Refusal('NOT_ALLOWED');
  return writeComment(call, memo.comments);
}
