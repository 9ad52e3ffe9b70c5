import { Injectable, inject } from '@angular/core';
import { Comment } from 'core/module/comments/Comment';
import { CommentBroker } from 'core/module/comments/CommentBroker';
import { CommentsMapper, type CommentRecord } from 'core/module/comments/CommentsMapper';
import { CommentTicketLineSpot } from 'core/module/comments/CommentTicketLineSpot';
import { personOf } from 'core/module/user/Person';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { Log } from 'core/utils/log/Log';
import type { Model } from 'core/utils/model/Model';
import type { SessionManager } from 'core/utils/storage/session/SessionManager';
import { RequestTicket } from 'core/utils/sync/RequestTicket';

/** Where comments stand: under a case, one of its jobs, an absence. */
export interface CommentThread {
  /** Leads to what is commented on: "case/7". */
  route: string;
  /** Its list is changed in place. */
  owner: Model & { comments?: Comment[] };
  /** Holds the owner. */
  session: Pick<SessionManager, 'updateModel'>;
  /** What the server wants to read in the place of a parent. */
  noParent?: null;
}

/**
 * Writes comments, for everybody who has some. They are changed at once and sent when there is a connection; what
 * concerns a comment that is not sent yet waits for its id.
 */
@Injectable({ providedIn: 'root' })
export class CommentDAO {
  private readonly broker = inject(CommentBroker);
  private readonly log = inject(Log);
  private readonly mapper = inject(CommentsMapper);
  private readonly unsent = inject(UnsentChanges);
  private readonly users = inject(UserDAO);
  /** The latest new text of each comment. */
  private readonly edits = new WeakMap<Comment, RequestTicket>();
  /** The server's ids of the comments that have arrived, by request: nobody waits any more for those of an earlier start. */
  private readonly arrived = new Map<string | undefined, unknown>();

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.OFFLINE_REQUEST_SYNCED, ({ data }: HTTPResponse, { url, options }: HTTPRequest) => {
      if (url?.endsWith('/comments')) this.arrived.set(options?.$reqId, data);
    });
    hooks.register(hooks.HOOK.RESET_APP, () => this.arrived.clear());
  }

  /** What the server has sent, with what it does not know yet. To be called within `loadLatest`. */
  map(records: readonly CommentRecord[] | null | undefined, thread: CommentThread): Comment[] {
    const comments = this.renew(this.mapper.map(records), thread.owner.comments, thread);
    return this.complete(listOf(thread), comments);
  }

  async comment(message: string, thread: CommentThread, parent?: Comment): Promise<void> {
    const requestTicket = new RequestTicket({ $reqId: _.randomString() });
    const author = personOf(this.users.getCurrent()!);
    const comment = new Comment({ message, created: _.isoDate(), author, requestTicket });
    if (parent) (parent.replies ??= []).push(comment);
    else (thread.owner.comments ??= []).push(comment);
    this.save(thread, parent ?? thread.owner);

    const ticket = await this.unsent.keep(listOf(thread, parent), comment, this.create(comment, thread, parent));
    // After a refusal there is no id.
    void ticket.onSync?.then((id: unknown) => {
      if (typeof id !== 'number') return;
      comment.id = id;
      this.save(thread, comment);
    });
  }

  async commentEdit(message: string, thread: CommentThread, comment: Comment): Promise<void> {
    comment.message = message;
    this.save(thread, comment);
    const request = this.change(thread, comment, message);
    this.edits.set(comment, await this.unsent.keep(textOf(comment), { message }, request));
  }

  /** An answer is deleted with its parent. */
  async commentDelete(thread: CommentThread, comment: Comment, parent?: Comment): Promise<void> {
    if (parent) parent.replies = _.removeInstance(parent.replies, comment);
    else thread.owner.comments = _.removeInstance(thread.owner.comments, comment);
    this.save(thread, parent ?? thread.owner);
    await this.unsent.keep(deletionOf(comment), { isDeleted: true }, this.change(thread, comment));
  }

  private create(
    { message = '', requestTicket }: Comment,
    { route, noParent }: CommentThread,
    parent?: Comment,
  ): Promise<RequestTicket> {
    const { $reqId } = requestTicket!;
    if (parent && parent.id === undefined) return this.wait(parent, { step: 'reply', thread: route, message, $reqId });
    return this.broker.createComment(route, message, parent ? parent.id : noParent, { $reqId });
  }

  /** Without a text it is deleted. */
  private async change({ route }: CommentThread, comment: Comment, message?: string): Promise<RequestTicket> {
    const isDeleted = message === undefined;
    // What waits for its id must not come after what follows.
    const isBehind = comment.requestTicket && (await this.edits.get(comment)?.isWaiting());
    if (comment.id === undefined || isBehind) {
      return this.wait(comment, { step: isDeleted ? 'delete' : 'edit', thread: route, message });
    }
    return isDeleted
      ? this.broker.deleteComment(route, comment.id)
      : this.broker.editComment(route, comment.id, message);
  }

  private wait({ requestTicket: ticket }: Comment, step: Partial<CommentTicketLineSpot>): Promise<RequestTicket> {
    return new CommentTicketLineSpot({ ...step, ticket }).onResolve();
  }

  /** A comment that is known stays the same object: somebody may be answering it. */
  private renew(loaded: Comment[], known: readonly Comment[] = [], thread: CommentThread): Comment[] {
    return loaded.map((comment) => {
      const same = known.find((one) => (one.id ?? this.arrived.get(one.requestTicket?.$reqId)) === comment.id);
      if (!same) return comment;
      const { id, author, created, message } = comment;
      const replies = this.renew(comment.replies ?? [], same.replies, thread);
      const before = same.replies ?? [];
      const isChanged =
        id !== same.id ||
        message !== same.message ||
        replies.length !== before.length ||
        replies.some((one) => !before.includes(one));
      Object.assign(same, { id, author, created, message, replies });
      if (isChanged) this.save(thread, same);
      return same;
    });
  }

  private complete(list: string, loaded: Comment[]): Comment[] {
    const comments = this.unsent.putBack(list, loaded);
    for (const comment of comments) {
      this.unsent.putBack(textOf(comment), comment);
      comment.replies = this.complete(repliesTo(comment), comment.replies ?? []);
    }
    return comments.filter((comment) => !this.unsent.putBack(deletionOf(comment), { isDeleted: false }).isDeleted);
  }

  /** The owner may have left the session meanwhile, and a comment is sent all the same. */
  private save({ session }: CommentThread, changed: Model): void {
    session.updateModel(changed).catch((error: unknown) => void this.log.debug('Comment not stored', error));
  }
}

// The names of unsent changes.

function listOf({ route }: CommentThread, parent?: Comment): string {
  return parent ? repliesTo(parent) : `comments of ${route}`;
}

function repliesTo({ $s }: Comment): string {
  return `replies to ${$s.h}`;
}

function textOf({ $s }: Comment): string {
  return `comment ${$s.h}`;
}

/** Who comes back after he was deleted is another object. */
function deletionOf({ id, $s }: Comment): string {
  return `deletion of ${id ?? $s.h}`;
}
