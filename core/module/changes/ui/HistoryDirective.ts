/*
 * Shows the history of a record, newest first. The input setter sorts each list that it receives
 * and stores the result in `changes` for the template, which words the entries with the two
 * functions from `shownValue`.
 */
import { Component, Input } from '@angular/core';
import { addIcons } from 'ionicons';
import { newspaperOutline } from 'ionicons/icons';
import type { Change } from 'core/module/changes/Change';
import { attributeLabel, shownValue } from 'core/module/changes/ui/shownValue';
import * as _ from 'core/utils/_';
import { DateAndTimePipe } from 'core/utils/filters/DateAndTimePipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ newspaperOutline });

/** `<history [entries]="case.changes" />`: who has changed what, the latest first. Nothing until it is loaded. */
@Component({
  selector: 'history',
  imports: [DateAndTimePipe, EmptyList, LongList, TranslatePipe, UserNamePipe],
  templateUrl: './HistoryDirective.html',
  styleUrl: './HistoryDirective.scss',
})
export class HistoryDirective {
  /** Each load brings a new list. */
  @Input() set entries(changes: Change[] | null | undefined) {
    // Null and `undefined` pass through unsorted, so "not loaded" stays distinct from an empty
    // list. Sorting happens only when the input is set, so an entry pushed into the same array
    // later wouldn't appear in its place.
    this.changes = changes && _.latestFirst(changes, ({ created }) => created);
  }
  changes?: Change[] | null;
  readonly labelOf = attributeLabel;
  readonly show = shownValue;
}
