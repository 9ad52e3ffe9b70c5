/*
 * Shows a searchable list of cases and emits the one that the user picks, leaving it to the parent
 * what happens next. The parent also supplies the list, while this component fetches and cancels
 * through `CaseDAO`. Search text and order affect only what is shown.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { cubeOutline } from 'ionicons/icons';
import type { Case } from 'core/module/cases/Case';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { CaseNews } from 'core/module/cases/CaseNews';
import { StatusLabel } from 'core/module/status/StatusLabel';
import * as _ from 'core/utils/_';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { SearchField } from 'core/utils/search/SearchField';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cubeOutline });

/** Cases to choose from, the one with the latest news first: `<cases [list]="cases" (choose)="open($event)" />`. */
@Component({
  selector: 'cases',
  imports: [EmptyList, FetchRequest, LabelPipe, LongList, SearchField, StatusLabel, TapRow, TranslatePipe],
  templateUrl: './CasesDirective.html',
  styles: ':host { display: contents; }',
})
export class CasesDirective {
  /** Nothing is shown until there is a list. */
  @Input() list?: Case[];
  @Output() readonly choose = new EventEmitter<Case>();
  search = '';
  readonly news = inject(CaseNews);
  private readonly cases = inject(CaseDAO);
  readonly fetch = () => this.cases.fetchCases();
  /**
   * The string names the `CaseDAO` method whose request is cancelled, so it has to change together
   * with the call in `fetch`.
   */
  readonly abort = () => this.cases.cancel('fetchCases');

  /**
   * Computed at each read, first the search by name and then the sorting by `lastChange`, so a new
   * list or search text needs no extra step to take effect.
   */
  get shown(): Case[] {
    return _.latestFirst(searchFilter(this.list, this.search, ['name']), ({ lastChange }) => lastChange);
  }
}
