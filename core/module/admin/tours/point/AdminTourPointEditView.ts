/*
 * Edits a draft of a tour point and writes it back only on saving. Everything starts from the
 * navigation params: with a tourPoint the draft is a copy of it, without one it is built from
 * checkPoint and tourId. The save method puts the chosen order into the draft and hands it to the
 * TourPointEditor, for an existing point together with the position. The fields are initialised
 * from top to bottom and build on each other, params first, so their order matters.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { flag, flagOutline, map, mapOutline } from 'ionicons/icons';
import { AdminActions } from 'core/module/admin/AdminActions';
import { AdminEditGeoFence } from 'core/module/admin/tours/geofence/AdminEditGeoFence';
import type { TourPointParams } from 'core/module/admin/tours/point/AdminTourPointView';
import { TourPointEditor } from 'core/module/admin/tours/TourPointEditor';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Tour } from 'core/module/task/tour/Tour';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import type { AnyChoice } from 'core/utils/forms/select/choices';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SingleChoice } from 'core/utils/forms/select/SingleChoice';
import { Position } from 'core/utils/geolocation/Position';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { askBeforeLeaving } from 'core/utils/popup/askBeforeLeaving';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import { Time } from 'core/utils/time/Time';
import { translate } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ flag, flagOutline, map, mapOutline });

interface TourPointEditParams extends TourPointParams {
  tour?: Tour | null;
  tourId?: number | string;
  /** Of a new point. */
  checkPoint?: CheckPoint | null;
}

/** A new point of a tour, or changes to one. That of a geofence can be moved, too. */
@Component({
  selector: 'admin-tour-point-edit-view',
  imports: [
    AdminEditGeoFence,
    FormsModule,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    SingleChoice,
    TabBar,
    TranslatePipe,
  ],
  templateUrl: './AdminTourPointEditView.html',
})
export class AdminTourPointEditView {
  private readonly actions = inject(AdminActions);
  private readonly editor = inject(TourPointEditor);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly params = this.states.getParams<TourPointEditParams>();
  readonly tour = this.params.tour;
  /** The one that the screen below shows; nothing for a new one. */
  readonly tourPoint = this.params.tourPoint;
  /** Only what is saved changes the tour point itself. */
  readonly draft = this.tourPoint ? copyOf(this.tourPoint) : this.newTourPoint();
  /** Of a geofence that exists already, with its radius as accuracy. */
  readonly position = placeOf(this.tourPoint?.checkpoint);
  /**
   * The checkpoint of the draft is left out, so that only the other geofences remain. Params
   * without a list give an empty one.
   */
  readonly geoFenceTourPoints = (this.params.geoFenceTourPoints ?? []).filter(
    ({ checkpoint }) => checkpoint?.id !== this.draft.checkpoint?.id,
  );
  /**
   * The entry that equals the draft's flexibleOrder is checked: the first for true, the second for
   * false, neither while it is undefined.
   */
  readonly orderSelectionList = [true, false].map((isFlexible) => {
    const name = translate(isFlexible ? 'ORDER_FLEXIBLE' : 'ORDER_MANDATORY');
    return new SelectEntry({ name, ref: isFlexible, checked: isFlexible === this.draft.flexibleOrder });
  });
  /**
   * Has to stand below the list that it searches. Without a checked entry it is undefined, and
   * save then stores false.
   */
  orderSelection?: AnyChoice = this.orderSelectionList.find(({ checked }) => checked);
  readonly form: Tab = { title: 'TOUR_POINT', icon: 'flag-outline' };
  readonly map: Tab = { title: 'MAP', icon: 'map-outline' };
  readonly tabs = [this.form, this.map];
  tab = this.form;

  readonly mayLeave = askBeforeLeaving();

  get tag(): Tag | undefined {
    return this.draft.checkpoint instanceof Tag ? this.draft.checkpoint : undefined;
  }

  /** Somebody has come here by an address. */
  afterEnter(): void {
    if (!this.draft.checkpoint) void this.states.goBack({ fast: true });
  }

  /** Sends what stands on both tabs. */
  async save(): Promise<void> {
    const { draft, tourPoint, position } = this;
    if (!draft.name) {
      this.tab = this.form; // the name is missing there
      return;
    }
    // Comes after the check of the name: an attempt that fails for a missing name never reaches
    // this lock, and can be repeated as soon as the name is there.
    if (this.time.tempLock(draft.$s.h)) return;
    draft.flexibleOrder = this.orderSelection?.ref === true;
    // A falsy result means that nothing was saved; the screen then stays open with the draft as it
    // is.
    const isSaved = await this.actions.change(async (canceller) => {
      if (tourPoint) await this.editor.change(tourPoint, draft, position, canceller);
      else await this.editor.create(draft, canceller);
    });
    if (!isSaved) return;
    this.actions.tellSuccess('SAVING_SUCCESS');
    // A changed point goes back to the screen it came from. A new one has no such screen, so its
    // tour is opened: tab 1 is the list of points, and reloadCases makes it fetch them again.
    if (tourPoint) await this.states.goBack({ fast: true, params: { tourPoint } });
    else await this.states.go(State.ADMIN_TOUR, { id: draft.tour?.id, tab: 1, reloadCases: true }, { fast: true });
  }

  /**
   * Runs while the fields are being initialised, so it may use params but nothing declared below
   * draft. A tourId of '42' or 42 gives the tour 42. Without a checkPoint the draft has none
   * either, which afterEnter takes as the sign to go back.
   */
  private newTourPoint(): TourPoint {
    const { tourId, checkPoint } = this.params;
    const { name, description } = checkPoint ?? {};
    const tour = new Tour({ id: Number.parseInt(String(tourId), 10) });
    return new TourPoint({ name, description, checkpoint: checkPoint ?? undefined, tour });
  }
}

/**
 * A spread copies one level only. The directions get a spread of their own, or an edit of them
 * would reach the original before it is saved.
 */
function copyOf(tourPoint: TourPoint): TourPoint {
  return new TourPoint({ ...tourPoint, directions: { ...tourPoint.directions } });
}

/**
 * Makes a Position of its own, so that moving it leaves the geofence alone until save. A radius of
 * 50 becomes an accuracy of 50; a tag or a missing checkpoint gives undefined.
 */
function placeOf(checkpoint: CheckPoint | undefined): Position | undefined {
  if (!(checkpoint instanceof CircularGeoFence)) return undefined;
  const { latitude, longitude, radius: accuracy } = checkpoint;
  return new Position({ latitude, longitude, accuracy });
}
