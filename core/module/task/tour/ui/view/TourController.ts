/*
 * Drives the screen of a running walk on top of TourService, which holds the walk itself. The case
 * is read once when the component is created; each entry then hooks up the back button and the
 * scan listener. A visit reported by the run opens the matching entry and scrolls to it, while
 * leaving by the back button is left to TourExit. Without a case the screen goes back as soon as
 * it has been entered.
 */
import { Component, ViewChildren, QueryList, inject } from '@angular/core';
import { IonContent, IonIcon, IonSpinner } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { alertCircleOutline, briefcaseOutline, lockClosedOutline, pauseCircleOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { BeaconSettingsModal } from 'core/module/scannable/checkpoint/beacon/ui/BeaconSettingsModal';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { TourMessages } from 'core/module/task/tour/TourMessages';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourService } from 'core/module/task/tour/TourService';
import { TourMap } from 'core/module/task/tour/ui/map/TourMap';
import { TourMapHelpModal } from 'core/module/task/tour/ui/map/TourMapHelpModal';
import { TourExit } from 'core/module/task/tour/ui/view/TourExit';
import { hasDescription, hasDirections, hasInfo } from 'core/module/task/tour/ui/view/tourPointInfo';
import { TourPhotos } from 'core/module/task/tour/ui/view/TourPhotos';
import { TourPointEntry } from 'core/module/task/tour/ui/view/TourPointEntry';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import { Duration2Pipe } from 'core/utils/filters/Duration2Pipe';
import { IsoFilterPipe } from 'core/utils/filters/IsoFilterPipe';
import { LineBreakToHtmlPipe } from 'core/utils/filters/LineBreakToHtmlPipe';
import { HookService } from 'core/utils/HookService';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ alertCircleOutline, briefcaseOutline, lockClosedOutline, pauseCircleOutline });

/** The scanner needs a moment until it runs. */
const BEACON_HINT_AFTER_MS = 3000;
const MAP_RELOAD_MS = 1000;
const SCROLL_AFTER_MS = 500;

/** The walk that goes on. It is counted by the run, which stays while the guard works on jobs and incidents. */
@Component({
  selector: 'tour-view',
  imports: [
    BootstrapPlugin,
    Duration2Pipe,
    HeaderTitleElement,
    IonContent,
    IonIcon,
    IonSpinner,
    IsoFilterPipe,
    LineBreakToHtmlPipe,
    TourMap,
    TourPointEntry,
    TranslatePipe,
  ],
  templateUrl: './TourView.html',
  styleUrl: './TourView.scss',
})
export class TourController {
  /**
   * Filled by Angular after the view is rendered, so it can't be used in the constructor. onVisit
   * reads it only when a visit comes in.
   */
  @ViewChildren(TourPointEntry) entries!: QueryList<TourPointEntry>;
  readonly run = inject(TourService);
  readonly exit = inject(TourExit);
  readonly beaconSettings = inject(BeaconSettingsModal);
  /** It stays to be seen while the screen is being left. */
  readonly tourCase = this.run.oTourCase;
  readonly hasDescription = hasDescription;
  readonly hasDirections = hasDirections;
  showBeaconHint = false;
  isMapOpen = true;
  /** While it is being loaded anew. */
  hideMap = false;
  private readonly hooks = inject(HookService);
  private readonly mapHelp = inject(TourMapHelpModal);
  private readonly messages = inject(TourMessages);
  private readonly photos = inject(TourPhotos);
  private readonly states = inject(StateService);
  private deregister?: () => void;

  constructor() {
    setTimeout(() => (this.showBeaconHint = true), BEACON_HINT_AFTER_MS);
    // Field initialisers run before the constructor body, so tourCase is already read. Done here
    // and not in beforeEnter, a picture left over from an ended app is looked for once per
    // component, not on each return to the screen.
    if (this.tourCase) void this.photos.resume(this.tourCase.tourPointCases ?? []);
  }

  hasEnded(): boolean {
    return !!this.tourCase?.isCompleted();
  }

  async helpWithMap(): Promise<void> {
    // Closing the help without asking for a reload gives false, and the map stays as it is.
    if (!(await this.mapHelp.show())) return;
    this.hideMap = true;
    // hideMap has to stay true for a while, here 1000 ms. Set back in the same turn, the change
    // would never reach the template.
    setTimeout(() => (this.hideMap = false), MAP_RELOAD_MS);
  }

  get current(): TourPoint | undefined {
    return this.tourCase?.currentTourPointCase?.tourPoint;
  }

  /**
   * Counts as zero while there is no zone or the zone has no jobs, so the template needs no check
   * of its own.
   */
  get jobCount(): number {
    return this.run.oZone?.jobs?.available.all.length ?? 0;
  }

  beforeEnter(): void {
    const { tourCase } = this;
    // Registered before the check for a case, so the back button also works on an empty screen:
    // exit.ask(undefined) simply goes back. The handler keeps the case of this entry.
    this.deregister = this.hooks.register(this.hooks.HOOK.BACK_BUTTON, () => this.exit.ask(tourCase));
    if (!tourCase) return;
    // One slot on the run, written anew on each entry. It is not cleared in beforeLeave, which is
    // why onVisit asks first whether this screen is still shown.
    this.run.fnCtrlScanListener = (tourPointCase) => this.onVisit(tourPointCase);
    this.run.oZone?.jobs?.update(); // windows may have opened since
    // The message appears only if claimCompletion agrees, so coming back to a finished walk does
    // not by itself show it.
    if (this.messages.claimCompletion(tourCase)) this.messages.completed();
  }

  /** Somebody has come here by an address. */
  afterEnter(): void {
    // Waits until the screen has been entered, since beforeEnter would be in the middle of the
    // navigation.
    if (!this.tourCase) void this.states.goBack({ fast: true });
  }

  beforeLeave(): void {
    this.deregister?.();
  }

  hints({ directions }: TourPoint) {
    return [
      { label: 'LAST_CHECKPOINT', text: directions.previous },
      { label: 'NEXT_CHECKPOINT', text: directions.next },
    ] as const;
  }

  /**
   * Hands the ids of the tour and the zone to the incident screen. The zone comes from the
   * parameters of this screen, and either id may be undefined.
   */
  openCaptureEvent(): void {
    const zoneId = this.states.getParams<{ zoneId?: number }>().zoneId;
    void this.states.go(State.ZONE_TOUR_INCIDENT, { tourId: this.tourCase?.task?.id, zoneId });
  }

  /** Shows the guard what there is to know about the point that he has just visited. */
  private onVisit(tourPointCase: TourPointCase): void {
    if (!this.states.is(State.ZONE_TOUR)) return;
    // Sets every entry, not just the visited one, so at most the visited point is left open. With
    // points A, B and C, a visit to B closes A and C, and opens B only if hasInfo finds something
    // to show.
    for (const entry of this.entries) entry.isOpen = entry.tourPointCase === tourPointCase && hasInfo(tourPointCase);
    // A geofence is passed with the phone in the pocket, or while the guard reads something else.
    if (tourPointCase.tourPoint?.checkpoint instanceof CircularGeoFence) return;
    setTimeout(() => {
      // Asked a second time because the guard may have left during the 500 ms. The entry is looked
      // up only now, so a list rendered anew in the meantime does no harm, and one that is gone is
      // passed over.
      if (!this.states.is(State.ZONE_TOUR)) return;
      this.entries.find((entry) => entry.tourPointCase === tourPointCase)?.scrollHere();
    }, SCROLL_AFTER_MS);
  }
}
