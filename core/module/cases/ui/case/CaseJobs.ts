/*
 * Shows the jobs of one case with a search field, and emits the job that the user picks. Jobs come
 * with their case, so refreshing them means fetching the cases again through `CaseDAO`. News is
 * looked up by the id of the case and then compared with the single job that it names.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import type { Case } from 'core/module/cases/Case';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { CaseNews } from 'core/module/cases/CaseNews';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { isOverdue } from 'core/module/cases/ui/facts';
import { Status } from 'core/module/status/Status';
import { StatusLabel } from 'core/module/status/StatusLabel';
import * as _ from 'core/utils/_';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { DateFilterPipe } from 'core/utils/filters/DateFilterPipe';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { SearchField } from 'core/utils/search/SearchField';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The jobs of a case, the one with the latest news first. */
@Component({
  selector: 'case-jobs',
  imports: [
    DateFilterPipe,
    EmptyList,
    FetchRequest,
    LongList,
    SearchField,
    StatusLabel,
    TapRow,
    TranslatePipe,
    UserNamePipe,
  ],
  templateUrl: './CaseJobs.html',
  styles: ':host { display: contents; }',
})
export class CaseJobs {
  @Input({ required: true }) entry!: Case;
  @Output() readonly choose = new EventEmitter<CaseJob>();
  search = '';
  /**
   * Templates reach only members of the component, so the imported function and the status value
   * are repeated as fields.
   */
  readonly isOverdue = isOverdue;
  readonly finished = Status.FINISHED;
  private readonly cases = inject(CaseDAO);
  private readonly news = inject(CaseNews);
  readonly fetch = () => this.cases.fetchCases();
  readonly abort = () => this.cases.cancel('fetchCases');

  /**
   * Filters by name before sorting, and again at each read, so it follows changes to `entry.jobs`
   * and `search`.
   */
  get shown(): CaseJob[] {
    return _.latestFirst(searchFilter(this.entry.jobs, this.search, ['name']), ({ lastChange }) => lastChange);
  }

  /**
   * The check for `undefined` is needed: without news the right side is `undefined` as well, and a
   * job without an id would otherwise be marked as new.
   */
  hasNews({ id }: CaseJob): boolean {
    return id !== undefined && this.news.of(this.entry.id)?.job?.id === id;
  }
}
