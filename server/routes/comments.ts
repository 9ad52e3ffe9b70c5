import { byId, type Company } from 'server/company/Company';
import type { Comment } from 'server/company/comments';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';

/** Below the path of what is commented on. */
export function commentRoutes(path: string, commentsOf: (call: Call) => Comment[]): Route[] {
  return [
    { method: 'GET', path: `${path}/comments`, handle: (call) => commentRecords(call.company, commentsOf(call)) },
    { method: 'POST', path: `${path}/comments`, handle: (call) => writeComment(call, commentsOf(call)) },
    { method: 'PUT', path: `${path}/comment/:commentId`, handle: (call) => editComment(call, commentsOf(call)) },
    { method: 'DELETE', path: `${path}/comment/:commentId`, handle: (call) => deleteComment(call, commentsOf(call)) },
  ];
}

export function commentRecords(company: Company, comments: Comment[]): object[] {
  return comments.map(({ authorId, replies, ...rest }) => ({
    ...rest,
    author: person(byId(company.users, authorId)),
    replies: commentRecords(company, replies),
  }));
}

/** A comment, or an answer to one. */
export function writeComment({ company, user, body, time }: Call, comments: Comment[]): { createId: number } {
  const repliesTo = body.number('reply_comment_id');
  const thread = repliesTo === undefined ? comments : byId(comments, repliesTo).replies;
  const message = Fields.needed('message', body.text('message'));
  const id = company.createId();
  thread.push({ id, authorId: user.id, created: time, message, replies: [] });
  return { createId: id };
}

function editComment(call: Call, comments: Comment[]): null {
  const { thread, comment } = ownComment(call, comments);
  thread[thread.indexOf(comment)] = { ...comment, message: Fields.needed('message', call.body.text('message')) };
  return null;
}

function deleteComment(call: Call, comments: Comment[]): null {
  const { thread, comment } = ownComment(call, comments);
  thread.splice(thread.indexOf(comment), 1);
  return null;
}

/** Nobody changes what others have written. */
function ownComment(call: Call, comments: Comment[]): { thread: Comment[]; comment: Comment } {
  const id = call.id('commentId');
  const threads = [comments, ...comments.map(({ replies }) => replies)];
  const thread = threads.find((one) => one.some((comment) => comment.id === id)) ?? [];
  const comment = byId(thread, id);
  if (comment.authorId !== call.user.id) throw new Refusal('NOT_ALLOWED');
  return { thread, comment };
}
