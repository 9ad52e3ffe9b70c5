/*
 * Shows a thread and passes what its reader does on to `CommentDAO`. Whether a card is open
 * follows from two things: the one selected comment, and the drafts, which `CommentDrafts` keeps
 * outside the component. `write` begins a draft, which holds its card open, and `send` hands over
 * the text and removes the draft, which closes the form. Comments are recognized by id, since a
 * reload may replace their objects.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { chatbubblesOutline } from 'ionicons/icons';
import type { Comment } from 'core/module/comments/Comment';
import { CommentDAO, type CommentThread } from 'core/module/comments/CommentDAO';
import { CommentDrafts } from 'core/module/comments/CommentDrafts';
import { CommentForm } from 'core/module/comments/ui/CommentForm';
import { UserDAO } from 'core/module/user/UserDAO';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { PopupService } from 'core/utils/popup/PopupService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ chatbubblesOutline });

/** Comments and their answers, to be read, answered and changed: `<comments [thread]="cases.threadOf(case)" />`. */
@Component({
  selector: 'comments',
  imports: [
    CommentForm,
    DateAndTimePipe,
    EmptyList,
    FoldCard,
    IonButton,
    LongList,
    NgTemplateOutlet,
    TranslatePipe,
    UserNamePipe,
  ],
  templateUrl: './CommentsDirective.html',
  styleUrl: './CommentsDirective.scss',
})
export class CommentsDirective {
  @Input({ required: true }) thread!: CommentThread;
  /** Whose buttons are shown. */
  selected?: Comment;
  readonly drafts = inject(CommentDrafts);
  private readonly comments = inject(CommentDAO);
  private readonly popups = inject(PopupService);
  /**
   * Read once: another user needs a new instance.
   */
  private readonly userId = inject(UserDAO).getCurrent()?.id;

  /**
   * Without the first check, a comment without an author would count as own while nobody is logged
   * in.
   */
  isOwn({ author }: Comment): boolean {
    return this.userId !== undefined && author?.id === this.userId;
  }

  /**
   * Compared with undefined because the key counts, not the text: an answer that is still empty is
   * being written too.
   */
  isWriting(comment: Comment): boolean {
    return this.draftOf(comment) !== undefined;
  }

  isOpen(comment: Comment): boolean {
    return this.isWriting(comment) || isSame(this.selected, comment);
  }

  /** Gives whether the card is open now: a text is never lost by a tap beside it. */
  toggle(comment: Comment): boolean {
    // A tap on the selected comment folds it, a tap on another moves the selection there. While
    // there is a draft the selection is left alone and the card stays open.
    if (!this.isWriting(comment)) this.selected = isSame(this.selected, comment) ? undefined : comment;
    return this.isOpen(comment);
  }

  /** An answer to the comment, or a new text for it. */
  draftOf(comment: Comment): string | undefined {
    // If both exist, the answer comes first; `send` decides in the same order, so the draft it
    // removes is the one whose text was sent.
    return this.drafts.find('answer', this.thread, comment) ?? this.drafts.find('text', this.thread, comment);
  }

  write(comment: Comment, isReply: boolean): void {
    // An answer starts empty, an edit with the present text.
    if (isReply) this.drafts.begin('answer', this.thread, comment);
    else this.drafts.begin('text', this.thread, comment, comment.message);
    // The draft keeps the card open from here on, so the card folds by itself once the draft is
    // gone.
    this.selected = undefined;
  }

  send(message: string, comment: Comment): void {
    // Has to be looked up before the draft is deleted below, as only the draft tells an answer
    // from an edit.
    const answer = this.drafts.find('answer', this.thread, comment);
    const request = answer
      ? this.comments.comment(message, this.thread, comment)
      : this.comments.commentEdit(message, this.thread, comment);
    // The request is already running. The draft leaves the memory at once, but the storage is
    // updated only after the request has settled successfully.
    void this.drafts.delete(this.draftOf(comment), request);
  }

  /**
   * For an answer `parent` is required: without it the DAO would look for the comment in the
   * thread's own list and leave it among the replies.
   */
  async deleteComment(comment: Comment, parent?: Comment): Promise<void> {
    const isConfirmed = await this.popups.confirm({ titleI18n: 'DELETE_COMMENT_PROMPT' });
    if (isConfirmed) await this.comments.commentDelete(this.thread, comment, parent);
  }
}

/** A comment that was loaded again is still the same. */
function isSame(one: Comment | undefined, other: Comment): boolean {
  // Two comments that still wait for their ids both have undefined, which must not make them the
  // same; for them only the object counts.
  return one === other || (one?.id !== undefined && one.id === other.id);
}
