import { Component, Input, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { CommentDAO } from 'core/module/comments/CommentDAO';
import { CommentDrafts } from 'core/module/comments/CommentDrafts';
import { CommentForm } from 'core/module/comments/ui/CommentForm';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ createOutline });

/** A comment that answers no other, on the bar below them. */
@Component({
  selector: 'new-memo-comment',
  imports: [CommentForm, IonButton, IonIcon, TranslatePipe],
  template: `
    @if (drafts.has(memo.id)) {
      <comment-form
        [text]="drafts.get(memo.id)"
        (textChange)="drafts.set(memo.id, $event)"
        (send)="send($event)"
        (discard)="drafts.delete(memo.id)"
      />
    } @else {
      @if (!memo.commentsAllowed) {
        <p class="muted">{{ 'COMMENTS_DISABLED' | translate }}</p>
      }
      <ion-button class="full" [disabled]="!memo.commentsAllowed" (click)="drafts.set(memo.id, '')">
        <ion-icon slot="start" name="create-outline" aria-hidden="true" />
        {{ 'CREATE_COMMENT' | translate }}
      </ion-button>
    }
  `,
  styles: ':host { display: block; }',
})
export class NewMemoComment {
  @Input({ required: true }) memo!: Memo;
  readonly drafts = inject(CommentDrafts);
  private readonly comments = inject(CommentDAO);
  private readonly memos = inject(MemoDAO);

  send(text: string): void {
    this.drafts.delete(this.memo.id);
    void this.comments.comment(text, this.memos.threadOf(this.memo));
  }
}
