/*
 * Lists the given points with a search by name and emits the one that is tapped. The search text
 * is shared by the field, the filter and the rows. As the field depends on all points and not on
 * those found, it stays when nothing matches, and the text can still be corrected.
 */
import { Component, EventEmitter, Input, Output } from '@angular/core';
import { orderOf } from 'core/module/admin/tours/facts';
import { kindIcon } from 'core/module/scannable/checkpoint/ui/kindIcon';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { SearchFilterPipe } from 'core/utils/filters/SearchFilterPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { SearchField } from 'core/utils/search/SearchField';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The points of a tour, in its order. */
@Component({
  selector: 'tour-point-list',
  imports: [EmptyList, LongList, SearchField, SearchFilterPipe, TapRow, TranslatePipe],
  template: `
    @if (points.length) {
      <search-field [(search)]="search" />
    }
    @let found = points | searchFilter: search : ['name'];
    @if (found?.length) {
      <ul class="list">
        <tap-row
          *longList="let point of found"
          [icon]="kindIcon(point.checkpoint)"
          [title]="point.name ?? ''"
          [search]="search"
          (tap)="choose.emit(point)"
        >
          <span class="labels">
            <span class="label">{{ orderOf(point) | translate }}</span>
          </span>
        </tap-row>
      </ul>
    } @else {
      <empty-list icon="list-outline" />
    }
  `,
  styles: ':host { display: contents; }',
})
export class TourPointList {
  /**
   * Has to be an array from the start, since the template reads its length at once; the parent may
   * show this list only when the points are loaded.
   */
  @Input({ required: true }) points!: TourPoint[];
  @Output() readonly choose = new EventEmitter<TourPoint>();
  search = '';
  /**
   * A template reaches only members of its class, so the two imported functions are made available
   * as fields.
   */
  readonly kindIcon = kindIcon;
  readonly orderOf = orderOf;
}
