import { Component, inject } from '@angular/core';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDirective } from 'core/module/memos/ui/memo/MemoDirective';
import { RecordGone } from 'core/utils/lists/RecordGone';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'memo-view',
  imports: [HeaderTitleElement, MemoDirective, RecordGone, TranslatePipe],
  template: `
    <header-title [main]="'MEMOS' | translate" />
    @if (memo) {
      <memo [entry]="memo" />
    } @else {
      <record-gone icon="mail-outline" />
    }
  `,
})
export class MemoController {
  memo?: Memo | null;
  private readonly states = inject(StateService);

  beforeEnter(): void {
    this.memo = this.states.getParams<{ memo?: Memo | null }>().memo;
  }
}
