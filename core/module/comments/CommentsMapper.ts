import { Injectable } from '@angular/core';
import { Comment } from 'core/module/comments/Comment';
import type { Person } from 'core/module/user/Person';

/** A comment as the server sends it. */
export interface CommentRecord {
  id: number;
  created?: string;
  message?: string;
  author?: Person;
  replies?: CommentRecord[] | null;
}

@Injectable({ providedIn: 'root' })
export class CommentsMapper {
  /** Comments and answers come out by their age, the oldest first. */
  map(records: readonly CommentRecord[] | null | undefined): Comment[] {
    const comments = (records ?? []).map(
      ({ replies, ...record }) => new Comment({ ...record, replies: replies ? this.map(replies) : undefined }),
    );
    return comments.sort(byAge);
  }
}

/** The times of the server are texts of one form. Whatever has none is the newest. */
function byAge({ created: first }: Comment, { created: second }: Comment): number {
  if (!first || !second) return Number(!first) - Number(!second);
  return first < second ? -1 : Number(first > second);
}
