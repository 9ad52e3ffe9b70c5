import { NgTemplateOutlet } from '@angular/common';
import { Component, DoCheck, Input, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import type { Comment } from 'core/module/comments/Comment';
import { CommentDAO, type CommentThread } from 'core/module/comments/CommentDAO';
import { CommentDrafts } from 'core/module/comments/CommentDrafts';
import { CommentForm } from 'core/module/comments/ui/CommentForm';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import * as _ from 'core/utils/_';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What guards and office say to a memo, the newest first. */
@Component({
  selector: 'memo-comments',
  imports: [
    CommentForm,
    DateAndTimePipe,
    EmptyList,
    IonButton,
    LongList,
    NgTemplateOutlet,
    TapRow,
    TranslatePipe,
    UserNamePipe,
  ],
  templateUrl: './MemoComments.html',
  styleUrl: './MemoComments.scss',
})
export class MemoComments implements DoCheck {
  @Input({ required: true }) memo!: Memo;
  selected?: Comment;
  /** The selected one can be answered: the user has tapped on it. */
  isAnswerable = false;
  readonly drafts = inject(CommentDrafts);
  private readonly comments = inject(CommentDAO);
  private readonly memos = inject(MemoDAO);
  private count?: number;

  private get thread(): CommentThread {
    return this.memos.threadOf(this.memo);
  }

  /** The latest comment draws the eye when it comes, whoever has written it. */
  ngDoCheck(): void {
    const { commentCount, comments } = this.memo;
    const isChanged = this.count !== undefined && commentCount !== this.count;
    this.count = commentCount;
    if (isChanged) this.select(this.newestFirst(comments?.flatMap((one) => [one, ...(one.replies ?? [])])).at(0));
  }

  newestFirst(comments: readonly Comment[] | undefined): Comment[] {
    return _.latestFirst(comments, ({ created }) => created);
  }

  /** What is being written, by its key. */
  answerTo(comment: Comment): string | undefined {
    return this.drafts.find('answer', this.thread, comment);
  }

  toggle(comment: Comment, isReply: boolean): void {
    if (this.answerTo(comment) !== undefined) return; // He has missed the text that he is writing.
    const isSame = comment === this.selected;
    if (isSame && (isReply || this.isAnswerable)) this.select();
    else this.select(comment, !isReply);
  }

  write(answered: Comment): void {
    this.drafts.begin('answer', this.thread, answered);
    this.select();
  }

  send(text: string, answered: Comment): void {
    void this.drafts.delete(this.answerTo(answered), this.comments.comment(text, this.thread, answered));
  }

  /** For the keyboard, which takes the lower half of the screen. */
  makeRoom({ currentTarget: form }: Event): void {
    (form as Element).scrollIntoView({ block: 'start' });
  }

  private select(comment?: Comment, isAnswerable = false): void {
    this.selected = comment;
    this.isAnswerable = isAnswerable;
  }
}
