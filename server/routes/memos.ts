import { byId } from 'server/company/Company';
import type { Comment } from 'server/company/comments';
import type { Memo } from 'server/company/memos';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';

export const memoRoutes: Route[] = [
  { method: 'POST', path: 'memo/:memoId/version/:versionId/open', permission: 'app.memos', handle: open },
  { method: 'POST', path: 'memo/:memoId/version/:versionId/confirm', permission: 'app.memos', handle: confirm },
  { method: 'GET', path: 'memo/:memoId/comments', permission: 'app.memos', handle: listComments },
  { method: 'POST', path: 'memo/:memoId/comments', permission: 'app.memos', handle: comment },
];

function memoOf(call: Call): Memo {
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
  const record = ({ authorId, replies, ...rest }: Comment): object => ({
    ...rest,
    author: person(byId(call.company.users, authorId)),
    replies: replies.map(record),
  });
  return memoOf(call).comments.map(record);
}

function comment(call: Call): { createId: number } {
  const { company, user, body, time } = call;
  const memo = memoOf(call);
  if (!memo.comments_allowed) throw new Refusal('NOT_ALLOWED');
  const repliesTo = body.number('reply_comment_id');
  const thread = repliesTo === undefined ? memo.comments : byId(memo.comments, repliesTo).replies;
  const message = Fields.needed('message', body.text('message'));
  const id = company.createId();
  thread.push({ id, authorId: user.id, created: time, message, replies: [] });
  return { createId: id };
}
