/*
 * Hands the checkpoints of the current site to the template, which it takes from the ZoneDAO when
 * the view is entered.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { locationOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointEntry } from 'core/module/scannable/checkpoint/ui/CheckPointEntry';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ locationOutline });

/** The checkpoints of the current site: what they are, and what they do. */
@Component({
  selector: 'checkpoints-view',
  imports: [CheckPointEntry, EmptyList, HeaderTitleElement, IonContent, LongList, TranslatePipe],
  templateUrl: './CheckPoints.html',
})
export class CheckPointsController {
  checkPoints: CheckPoint[] = [];
  private readonly zones = inject(ZoneDAO);

  /**
   * Has to run at each entry, since the site may have changed in between; until the first one the
   * list is empty. Without a current site it becomes empty again, so no checkpoints of an earlier
   * site remain.
   */
  beforeEnter(): void {
    this.checkPoints = this.zones.getCurrent()?.checkpoints ?? [];
  }
}
