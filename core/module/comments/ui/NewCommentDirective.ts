/*
 * Offers a form for a new comment directly under the thread's owner, not for an answer. The text
 * lives in `CommentDrafts` until `send` gives it to `CommentDAO`.
 */
import { Component, Input, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { CommentDAO, type CommentThread } from 'core/module/comments/CommentDAO';
import { CommentDrafts } from 'core/module/comments/CommentDrafts';
import { CommentForm } from 'core/module/comments/ui/CommentForm';
import type { TranslationKey } from 'core/utils/translation/LanguageEnglish';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ createOutline });

/** `<new-comment [thread]="cases.threadOf(case)" />`, on the bar below the comments. */
@Component({
  selector: 'new-comment',
  imports: [CommentForm, IonButton, IonIcon, TranslatePipe],
  templateUrl: './NewCommentDirective.html',
  styles: ':host { display: block; }',
})
export class NewCommentDirective {
  @Input({ required: true }) thread!: CommentThread;
  @Input() label: TranslationKey = 'NEW_COMMENT';
  /** Of the button that sends it. */
  @Input() sendLabel: TranslationKey = 'SEND';
  @Input() isForbidden = false;
  readonly drafts = inject(CommentDrafts);
  private readonly comments = inject(CommentDAO);

  /**
   * The draft's key is the bare route, such as 'case/7', so there is one per thread. It cannot
   * meet the drafts about single comments, whose keys begin with 'answer' or 'text'. `comment`
   * runs first, as an argument; `delete` then drops the draft at once and waits for that request
   * before it updates the storage.
   */
  send(text: string): void {
    void this.drafts.delete(this.thread.route, this.comments.comment(text, this.thread));
  }
}
