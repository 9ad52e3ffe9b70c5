import { Component, Input } from '@angular/core';
import { IonButton, IonFooter, IonIcon } from '@ionic/angular';
import type { Pagination } from 'core/module/pagination/Pagination';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Turns the pages of a list, on the bar below it: `<pagination [pages]="pagination" />`. */
@Component({
  selector: 'pagination',
  imports: [IonButton, IonFooter, IonIcon, TranslatePipe],
  templateUrl: './PaginationDirective.html',
  styleUrl: './PaginationDirective.scss',
})
export class PaginationDirective {
  @Input({ required: true }) pages!: Pagination;
}
