import { Component, EventEmitter, Input, OnDestroy, OnInit, Output, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { chatbubblesOutline, mailOpenOutline, mailOutline } from 'ionicons/icons';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import type { MemoRepository } from 'core/module/memos/MemoRepository';
import type { Pagination } from 'core/module/pagination/Pagination';
import type { Zone } from 'core/module/zone/Zone';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { HookService } from 'core/utils/HookService';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { TapRow } from 'core/utils/lists/TapRow';
import { Scroll } from 'core/utils/Scroll';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ chatbubblesOutline, mailOpenOutline, mailOutline });

/**
 * Memos to choose from, page by page. The bar that turns the pages stands below, where the screen or dialog has it:
 * `<memos [zone]="zone" [pages]="pages" (choose)="open($event)" />`.
 */
@Component({
  selector: 'memos',
  imports: [EmptyList, FetchRequest, TapRow, TranslatePipe],
  templateUrl: './MemosDirective.html',
  styles: ':host { display: contents; }',
})
export class MemosDirective implements OnInit, OnDestroy {
  /** Without one all that concern the user are shown. */
  @Input() zone?: Pick<Zone, 'id'>;
  @Input({ required: true }) pages!: Pagination;
  /** Nothing is shown until there is one. */
  @Input() page?: MemoRepository;
  @Output() readonly pageChange = new EventEmitter<MemoRepository>();
  @Output() readonly choose = new EventEmitter<Memo>();
  private readonly hooks = inject(HookService);
  private readonly memos = inject(MemoDAO);
  private readonly scroll = inject(Scroll);
  private stop?: () => void;

  readonly fetch = async (isReload = false): Promise<void> => {
    // Only the first page follows the news; another one stays until it is turned.
    if (!isReload && this.pages.currentPage > 1) return;
    this.show(await this.memos.listZone(this.zone, { reload: isReload }));
    if (!isReload) return;
    this.pages.currentPage = 1;
    void this.scroll.up();
  };

  readonly turnPage = async (): Promise<void> => {
    const { currentPage } = this.pages;
    try {
      this.show(await this.memos.listZone(this.zone, { page: currentPage > 1 ? currentPage : undefined }));
      this.pages.notify();
      void this.scroll.up();
    } catch (failure) {
      this.pages.notify(failure);
      throw failure;
    }
  };

  readonly abort = () => this.memos.cancel(this.zone ? 'listZone' : 'list');

  ngOnInit(): void {
    this.stop = this.hooks.register(this.hooks.HOOK.MEMOS_UPDATED, () => {
      this.fetch().catch(() => undefined); // what is shown stays
    });
  }

  ngOnDestroy(): void {
    this.stop?.();
  }

  iconOf({ activity, newComments }: Memo): string {
    if (!activity.opened) return 'mail-outline';
    return newComments ? 'chatbubbles-outline' : 'mail-open-outline';
  }

  private show(page: MemoRepository): void {
    this.page = page;
    this.pages.amount = page.amount;
    this.pageChange.emit(page);
  }
}
