import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import type { Memo } from 'core/module/memos/Memo';
import type { MemoRepository } from 'core/module/memos/MemoRepository';
import { MemoDirective } from 'core/module/memos/ui/memo/MemoDirective';
import { MemosDirective } from 'core/module/memos/ui/memos/MemosDirective';
import { Pagination } from 'core/module/pagination/Pagination';
import { PaginationDirective } from 'core/module/pagination/PaginationDirective';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ScrollPlace } from 'core/utils/modal/ScrollPlace';

/** About two lines. */
const MOST_LETTERS = 40;

/** All memos of the user, or one of them, without leaving the screen behind. */
@Component({
  selector: 'memos-dialog',
  imports: [IonContent, MemoDirective, MemosDirective, ModalHeader, PaginationDirective, ScrollPlace],
  template: `
    @if (memo) {
      <modal-header [title]="shortTitle(memo)" (back)="show()" (close)="modal.close()" />
      <memo [entry]="memo" />
    } @else {
      <modal-header title="MEMOS" (close)="modal.close()" />
      <ion-content [scrollPlace]="place">
        <div class="screen">
          <memos [pages]="pages" [(page)]="page" (choose)="show($event)" />
        </div>
      </ion-content>
      <pagination [pages]="pages" />
    }
  `,
})
export class MemosDialog {
  readonly modal = inject<ModalHandle<Memo | undefined>>(ModalHandle);
  memo = this.modal.p;
  /** Whoever comes back from a memo finds the page that he has left. */
  readonly pages = new Pagination();
  page?: MemoRepository;
  readonly place = { top: 0 };
  private readonly animation = inject(AnimationService);

  /** The whole stands above the text. Here it would leave no room for the keyboard on a small phone. */
  shortTitle({ title }: Memo): string {
    if (!title) return 'MEMO';
    return title.length > MOST_LETTERS ? `${title.slice(0, MOST_LETTERS - 1).trimEnd()}…` : title;
  }

  show(memo?: Memo): void {
    this.animation.startFleetingTransition();
    this.memo = memo;
  }
}
