import { Component, DoCheck, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { attach, attachOutline, chatbubbles, chatbubblesOutline, reader, readerOutline } from 'ionicons/icons';
import type { CommentThread } from 'core/module/comments/CommentDAO';
import { NewCommentDirective } from 'core/module/comments/ui/NewCommentDirective';
import { FilesDirective } from 'core/module/file/ui/FilesDirective';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { MemoComments } from 'core/module/memos/ui/memo/MemoComments';
import { MemoText } from 'core/module/memos/ui/memo/MemoText';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { HookService } from 'core/utils/HookService';
import { ScreenWatcher } from 'core/utils/screen/ScreenWatcher';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';

addIcons({ attach, attachOutline, chatbubbles, chatbubblesOutline, reader, readerOutline });

/** A memo with its comments and files, on a screen or in a dialog: `<memo [entry]="memo" />`. */
@Component({
  selector: 'memo',
  imports: [FetchRequest, FilesDirective, IonContent, IonFooter, MemoComments, MemoText, NewCommentDirective, TabBar],
  templateUrl: './MemoDirective.html',
  styles: ':host { display: contents; }',
})
export class MemoDirective implements OnInit, DoCheck, OnDestroy {
  /** From then on the component follows it by itself. */
  @Input({ required: true }) entry!: Memo;
  readonly content: Tab = { title: 'CONTENT', icon: 'reader-outline' };
  readonly comments: Tab = { title: 'COMMENTS', icon: 'chatbubbles-outline' };
  readonly files: Tab = { title: 'ATTACHMENTS', icon: 'attach-outline' };
  readonly tabs = [this.content, this.comments, this.files];
  tab = this.content;
  thread!: CommentThread;
  private readonly hooks = inject(HookService);
  private readonly memos = inject(MemoDAO);
  private readonly screen = inject(ScreenWatcher);
  private stop?: () => void;

  readonly fetchComments = (isReload = false) =>
    isReload || !this.entry.comments ? this.memos.getComments(this.entry) : this.memos.getRunning('getComments');
  readonly abortComments = () => this.memos.cancel('getComments');
  readonly fetchFiles = (isReload = false) =>
    isReload || !this.entry.files ? this.memos.getFiles(this.entry) : undefined;
  readonly abortFiles = () => this.memos.cancelFiles();

  get date(): string | undefined {
    const { relevant, activity } = this.entry;
    return relevant.from ? [relevant.from, relevant.to].filter(Boolean).join(' - ') : activity.published;
  }

  ngOnInit(): void {
    this.stop = this.hooks.register(this.hooks.HOOK.MEMOS_UPDATED, () => {
      this.memos.getComments(this.entry, true).catch(() => undefined); // the button below them tries again
    });
    void this.markAsOpened();
  }

  ngDoCheck(): void {
    this.entry = this.memos.current(this.entry);
    if (this.thread?.owner !== this.entry) this.thread = this.memos.threadOf(this.entry);
    this.comments.badge = this.entry.commentCount || undefined;
  }

  ngOnDestroy(): void {
    this.stop?.();
    this.stop = undefined;
  }

  /** Nobody has read what has opened in his pocket. */
  private async markAsOpened(): Promise<void> {
    await this.screen.waitForActivation();
    if (this.stop) await this.memos.markAsOpened(this.entry);
  }
}
