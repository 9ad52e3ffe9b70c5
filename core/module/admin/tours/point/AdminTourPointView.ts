/*
 * Shows the facts of one tour point and leads on to editing or deleting it. The point and the
 * geofences of its tour come with the navigation params; the geofences are not shown here, only
 * handed on to the edit screen. Deletion runs through a confirmation and the server before the
 * screen is left.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonFooter } from '@ionic/angular';
import { AdminActions } from 'core/module/admin/AdminActions';
import { deletionOf } from 'core/module/admin/tours/deletionOf';
import { EditBar } from 'core/module/admin/tours/EditBar';
import { tourPointFacts } from 'core/module/admin/tours/facts';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import { type Fact, FactList } from 'core/utils/lists/FactList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';

export interface TourPointParams {
  tourPoint?: TourPoint | null;
  /** All of the tour that are geofences. */
  geoFenceTourPoints?: TourPoint[] | null;
}

/** What a supervisor has decided about a point of a tour. */
@Component({
  selector: 'admin-tour-point-view',
  imports: [EditBar, FactList, HeaderTitleElement, IonContent, IonFooter],
  template: `
    <header-title [main]="tourPoint?.tour?.name" [secondary]="tourPoint?.name" />
    <ion-content>
      <div class="screen"><fact-list [facts]="facts" /></div>
    </ion-content>
    <ion-footer class="bottom-bar">
      <edit-bar (delete)="confirmDeletion()" (edit)="edit()" />
    </ion-footer>
  `,
})
export class AdminTourPointView {
  private readonly actions = inject(AdminActions);
  private readonly points = inject(TourPointDAO);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private readonly params = this.states.getParams<TourPointParams>();
  readonly tourPoint = this.params.tourPoint;

  /**
   * Worked out at each read, so it follows a tour point that is changed in place. Without one the
   * list is empty until afterEnter leads back.
   */
  get facts(): Fact[] {
    return this.tourPoint ? tourPointFacts(this.tourPoint) : [];
  }

  /** Somebody has come here by an address. */
  afterEnter(): void {
    if (!this.tourPoint) void this.states.goBack({ fast: true });
  }

  /**
   * The tour is taken from the point itself, where AdminTourView has put it. No tourId is needed,
   * as the edit screen reads that only for a new point.
   */
  edit(): void {
    const { tourPoint, geoFenceTourPoints } = this.params;
    void this.states.go(State.ADMIN_TOUR_POINT_EDIT, { tour: tourPoint?.tour, tourPoint, geoFenceTourPoints });
  }

  /**
   * Each step needs the one before: without a yes nothing is sent, and without success the screen
   * stays. The params of the way back make AdminTourView open its list of points, tab 1, and load
   * it again.
   */
  async confirmDeletion(): Promise<void> {
    const { tourPoint } = this;
    if (!tourPoint || !(await this.popups.confirm(deletionOf('DELETE_TOUR_POINT')))) return;
    if (!(await this.actions.change((canceller) => this.points.delete(tourPoint, canceller)))) return;
    await this.states.goBack({ fast: true, params: { tab: 1, reloadCases: true } });
  }
}
