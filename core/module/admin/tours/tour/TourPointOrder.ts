import { Component, Input, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { arrowDown, arrowUp } from 'ionicons/icons';
import { orderOf } from 'core/module/admin/tours/facts';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import * as _ from 'core/utils/_';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectServiceModal } from 'core/utils/forms/select/SelectServiceModal';
import { LongList } from 'core/utils/lists/LongList';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ arrowDown, arrowUp });

/** Puts the points of a tour into another order: one place up or down, or straight to any place. */
@Component({
  selector: 'tour-point-order',
  imports: [IonIcon, LongList, TranslatePipe],
  templateUrl: './TourPointOrder.html',
  styleUrl: './TourPointOrder.scss',
})
export class TourPointOrder {
  /** Is changed in place. */
  @Input({ required: true }) points!: TourPoint[];
  readonly orderOf = orderOf;
  private readonly select = inject(SelectServiceModal);

  /** The points between the two places move up or down by one. */
  swap(from: number, to: number): void {
    const [point] = this.points.splice(from, 1);
    _.insert(this.points, point, to);
  }

  async selectIndex(index: number): Promise<void> {
    const places = this.points.map((_point, place) => {
      return new SelectEntry({ name: String(place + 1), checked: place === index, ref: place });
    });
    const options = { fixedOrder: true, hideSearch: true };
    const chosen = await this.select.showDialog('CHANGE_ORDER', places, options).catch(() => undefined); // it stays
    if (chosen) this.swap(index, chosen.ref as number);
  }
}
