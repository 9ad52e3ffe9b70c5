/*
 * Shows a tour in three tabs and is the starting point for changing it, its points and their
 * order. One fetch fills the tour, its points, the geofences among them and the badges of the
 * tabs. Screens further down report changes through the params, which beforeEnter reads and then
 * clears. While the screen is open it also listens for NFC tags, and each usable scan leads to the
 * creation of a point. Changes go to the server through AdminActions, and the screen moves on only
 * if they succeed.
 */
import { Component, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { list, listOutline, map, mapOutline, navigate, navigateOutline } from 'ionicons/icons';
import { AdminActions } from 'core/module/admin/AdminActions';
import { deletionOf } from 'core/module/admin/tours/deletionOf';
import { EditBar } from 'core/module/admin/tours/EditBar';
import { tourFacts } from 'core/module/admin/tours/facts';
import { AdminMap } from 'core/module/admin/tours/geofence/AdminMap';
import { AddTourPointModal } from 'core/module/admin/tours/tour/AddTourPointModal';
import { TourPointList } from 'core/module/admin/tours/tour/TourPointList';
import { TourPointOrder } from 'core/module/admin/tours/tour/TourPointOrder';
import { TourPointEditor } from 'core/module/admin/tours/TourPointEditor';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tour } from 'core/module/task/tour/Tour';
import { TourDAO } from 'core/module/task/tour/TourDAO';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { HookService } from 'core/utils/HookService';
import { type Fact, FactList } from 'core/utils/lists/FactList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Scroll } from 'core/utils/Scroll';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ list, listOutline, map, mapOutline, navigate, navigateOutline });

interface TourParams {
  id?: number | string;
  /** The one to open, by its place. */
  tab?: number | null;
  /** Something below has changed. */
  reloadCases?: boolean | null;
}

/** A tour with its points, as supervisors set it up. */
@Component({
  selector: 'admin-tour-view',
  imports: [
    AdminMap,
    EditBar,
    FactList,
    FetchRequest,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    TabBar,
    TourPointList,
    TourPointOrder,
    TranslatePipe,
  ],
  templateUrl: './AdminTourView.html',
})
export class AdminTourView {
  readonly details: Tab = { title: 'TOUR', icon: 'navigate-outline' };
  readonly points: Tab = { title: 'TOUR_POINTS', icon: 'list-outline' };
  readonly map: Tab = { title: 'MAP', icon: 'map-outline' };
  /**
   * The order is relied on elsewhere: the screens of a point come back with tab 1 and mean the
   * list of points.
   */
  readonly tabs = [this.details, this.points, this.map];
  tab = this.details;
  tour?: Tour;
  /** In the order of the tour. */
  tourPoints?: TourPoint[];
  /**
   * A selection from tourPoints, made anew by each fetch and passed down so that the screens of a
   * point need not load it.
   */
  geoFenceTourPoints?: TourPoint[];
  /** The order that the user is making; nothing otherwise. */
  tourPointsReorder?: TourPoint[];
  private readonly actions = inject(AdminActions);
  private readonly addDialog = inject(AddTourPointModal);
  private readonly editor = inject(TourPointEditor);
  private readonly hooks = inject(HookService);
  private readonly pointDAO = inject(TourPointDAO);
  private readonly popups = inject(PopupService);
  private readonly scroll = inject(Scroll);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly tours = inject(TourDAO);
  /**
   * An id from an address is text: '42' and 42 both give 42, a missing one gives NaN.
   */
  private readonly id = Number.parseInt(String(this.states.getParams<TourParams>().id), 10);
  private deregister?: () => void;

  /**
   * The points are requested with the loaded tour, so the two calls run one after the other. The
   * fields are set only after both have succeeded; a failure rejects and leaves the former data
   * untouched. An arrow function keeps its this when it is handed over as a value.
   */
  readonly fetch = async (): Promise<void> => {
    const tour = await this.tours.get(new Tour({ id: this.id }));
    const points = await this.pointDAO.list(tour);
    // The screens of a point read its tour from here, for their title and for editing.
    for (const point of points) point.tour = tour;
    this.tour = tour;
    this.tourPoints = points;
    this.geoFenceTourPoints = points.filter(({ checkpoint }) => checkpoint instanceof CircularGeoFence);
    this.points.badge = points.length;
    this.map.badge = this.geoFenceTourPoints.length;
  };

  readonly fetchAbort = (): void => {
    this.tours.getAbort();
    this.pointDAO.listAbort();
  };

  get facts(): Fact[] {
    return this.tour ? tourFacts(this.tour) : [];
  }

  /**
   * Without tourPoints there is no old list to replace, so reloadCases starts nothing then.
   */
  beforeEnter(): void {
    this.deregister = this.hooks.register(this.hooks.HOOK.NFC_SCAN, (tagId?: string) => this.onScan(tagId));
    const params = this.states.getParams<TourParams>();
    if (params.reloadCases && this.tourPoints) void this.reload();
    // A tab of 0 is a valid place, hence ?? and not ||. With 1 the points open; with null the
    // present tab is looked up and stays.
    this.tab = this.tabs[params.tab ?? this.tabs.indexOf(this.tab)];
    // They count once: who comes back from a point finds the tab that he had opened since.
    Object.assign(params, { tab: null, reloadCases: null });
  }

  /**
   * The counterpart of beforeEnter. A hook left registered would open the creation of a point from
   * some other screen, and a second visit would handle each scan twice.
   */
  beforeLeave(): void {
    this.deregister?.();
  }

  editTour(): void {
    void this.states.go(State.ADMIN_TOUR_EDIT, { tour: this.tour });
  }

  async confirmDeletion(): Promise<void> {
    const { tour } = this;
    if (!tour || !(await this.popups.confirm(deletionOf('DELETE_TOUR')))) return;
    if (!(await this.actions.change((canceller) => this.tours.delete(tour, canceller)))) return;
    await this.states.goBack({ fast: true });
  }

  openTourPoint(tourPoint: TourPoint): void {
    void this.states.go(State.ADMIN_TOUR_POINT, { tourPoint, geoFenceTourPoints: this.geoFenceTourPoints });
  }

  /**
   * The user sorts a copy, because TourPointOrder changes its array in place. Switching off just
   * drops the copy, and tourPoints still has the order from before.
   */
  toggleReorder(isOn: boolean): void {
    this.tourPointsReorder = isOn ? [...(this.tourPoints ?? [])] : undefined;
    void this.scroll.up(true);
  }

  /**
   * If the server does not take the order, the method ends early and the user's arrangement stays
   * on the screen for another try.
   */
  async saveReorder(): Promise<void> {
    const { tour, tourPointsReorder } = this;
    if (!tour || !tourPointsReorder) return;
    if (!(await this.actions.change((canceller) => this.pointDAO.reorder(tour, tourPointsReorder, canceller)))) return;
    this.tourPoints = undefined; // the list loads them again
    this.toggleReorder(false);
  }

  /**
   * A dialog closed without a choice gives undefined, which matches neither kind. A tag scanned
   * meanwhile arrives through onScan instead.
   */
  async addTourPoint(): Promise<void> {
    const kind = await this.addDialog.show();
    if (kind === 'gps') this.createTourPointWithGeoFence();
    if (kind === 'beacon') this.go(State.ADMIN_TOUR_POINT_BEACON_CREATE, { zoneId: this.zone?.id });
  }

  createTourPointWithGeoFence(): void {
    this.go(State.ADMIN_TOUR_POINT_GEOFENCE_CREATE, { zoneId: this.zone?.id, tourPoints: this.tourPoints });
  }

  createTourPointWithTag(checkPoint: CheckPoint): void {
    this.go(State.ADMIN_TOUR_POINT_CREATE_FROM_TAG, { checkPoint });
  }

  /**
   * A scan before the tour is loaded is ignored, since its zone is needed to find or register the
   * checkpoint. If the request yields nothing, no screen opens.
   */
  async onScan(tagId?: string): Promise<void> {
    if (!tagId || !this.tour) return;
    const checkPoint = await this.actions.send((canceller) => this.editor.checkPointOf(tagId, this.zone, canceller));
    if (checkPoint) this.createTourPointWithTag(checkPoint);
  }

  /** Where new checkpoints are registered. */
  private get zone() {
    // The first zone counts if there are several. With no tour or an empty list it is undefined,
    // so callers read the id with ?.
    return this.tour?.assignment.zones[0];
  }

  /**
   * Sends tourId along with the tour, as AdminTourPointEditView builds the tour of a new point
   * from the id alone. The params are spread last and would win over both.
   */
  private go(screen: string, params: object): void {
    const { tour } = this;
    void this.states.go(screen, { tour, tourId: tour?.id, ...params });
  }

  /** The old list stays in sight until the new one is there; it must not stay for good. */
  private async reload(): Promise<void> {
    // Whatever is still loading is aborted first, so that an older answer cannot arrive after the
    // new one.
    this.fetchAbort();
    try {
      await this.fetch();
    } catch {
      this.tourPoints = undefined;
      this.toasts.showShortToast('NO_CONNECTION');
    }
  }
}
