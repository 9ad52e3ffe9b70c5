import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { Memo } from 'core/module/memos/Memo';
import { MemosDirective } from 'core/module/memos/ui/memos/MemosDirective';
import { Pagination } from 'core/module/pagination/Pagination';
import { PaginationDirective } from 'core/module/pagination/PaginationDirective';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The memos of the site that the user is at. */
@Component({
  selector: 'memos-view',
  imports: [HeaderTitleElement, IonContent, MemosDirective, PaginationDirective, TranslatePipe],
  template: `
    <header-title [main]="'MEMOS' | translate" />
    <ion-content>
      <div class="screen">
        @if (zone) {
          <memos [zone]="zone" [pages]="pages" (choose)="open($event)" />
        }
      </div>
    </ion-content>
    <pagination [pages]="pages" />
  `,
})
export class MemosController {
  readonly zone = inject(ZoneDAO).getCurrent();
  readonly pages = new Pagination();
  private readonly states = inject(StateService);

  open(memo: Memo): void {
    void this.states.go(State.ZONE_MEMO, { zoneId: this.zone?.id, memoId: memo.id, memo });
  }
}
