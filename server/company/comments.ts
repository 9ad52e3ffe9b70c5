/**
 * A comment on a memo; replies have the same shape, so they can nest to any depth, and an empty
 * array ends the thread.
 */
export interface Comment {
  id: number;
  authorId: number;
  created: string;
  message: string;
  replies: Comment[];
}
