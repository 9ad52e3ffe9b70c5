/*
 * Fills a form for a new tour or an existing one and sends it. The navigation parameters decide
 * which: with a tour, its fields go into a draft and its zones are ticked; without one, the zone
 * the user came from is ticked. Saving joins the chosen zones with those the form does not offer,
 * lets the editor create or change the tour, and then opens the new tour or returns to the old
 * one.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { AdminActions } from 'core/module/admin/AdminActions';
import { type TourDraft, TourEditor, without } from 'core/module/admin/tours/TourEditor';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Tour } from 'core/module/task/tour/Tour';
import type { ZonesParams } from 'core/module/zone/list/ZonesPreloader';
import type { Zone } from 'core/module/zone/Zone';
import type { AnyChoice } from 'core/utils/forms/select/choices';
import { MultipleChoice } from 'core/utils/forms/select/MultipleChoice';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { askBeforeLeaving } from 'core/utils/popup/askBeforeLeaving';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

interface TourEditParams extends ZonesParams {
  /** Of the tour screen, to which this one returns; nothing for a new tour. */
  tour?: Tour | null;
  /** Where the new tour was asked for. */
  zone?: Zone | null;
}

/** A new tour, or the name, order and sites of one. */
@Component({
  selector: 'admin-tour-edit-view',
  imports: [
    FormsModule,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    MultipleChoice,
    TextTruncate,
    TranslatePipe,
  ],
  templateUrl: './AdminTourEditView.html',
})
export class AdminTourEditView {
  private readonly actions = inject(AdminActions);
  private readonly editor = inject(TourEditor);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly params = this.states.getParams<TourEditParams>();
  private readonly zones = this.params.zones ?? [];
  readonly tour = this.params.tour;
  /** Only what is saved changes the tour itself. */
  readonly draft: Omit<TourDraft, 'zones'> = {
    name: this.tour?.name,
    description: this.tour?.description,
    requiredFlexibleOrder: this.tour?.requiredFlexibleOrder,
  };
  /**
   * Field initializers run from top to bottom, so the parameters, zones and tour must be set above
   * this. For a tour in zones 11 and 21 with 11 and 12 on offer, 11 is ticked, 12 is not, and 21
   * gets no entry.
   */
  readonly zoneSelection = this.zones.map((zone) => {
    const checked = this.current.some(({ id }) => id === zone.id);
    return new SelectEntry({ name: zone.name, description: zone.parent?.name, checked, ref: zone });
  });
  selected?: AnyChoice[] | null;

  readonly mayLeave = askBeforeLeaving();

  /** Somebody has come here by an address. */
  afterEnter(): void {
    if (!this.tour && !this.params.zone) void this.states.goBack({ fast: true });
  }

  clearZoneSelection(): void {
    // The ticks and the selection are held separately, so both have to be reset.
    for (const entry of this.zoneSelection) entry.checked = false;
    this.selected = undefined;
  }

  async save(): Promise<void> {
    if (this.time.tempLock()) return;
    const chosen = this.selected?.map(({ ref }) => ref as Zone) ?? [];
    // Sites of other supervisors cannot be chosen here, and stay.
    const zones = [...chosen, ...without(this.current, this.zones)].map(({ id, name }) => ({ id, name }));
    // With 11 and 12 on offer, a tour in 11 and 21 and only 12 chosen, the zones are 12 and 21: 11
    // leaves the tour and 21 stays.
    const draft = { ...this.draft, zones };
    const { tour } = this;
    // The id doubles as the sign of success: a new tour gives the one from the server, a changed
    // tour its own.
    const id = await this.actions.send(async (canceller) => {
      if (!tour) return this.editor.create(draft, canceller);
      await this.editor.change(tour, draft, canceller);
      return tour.id;
    });
    // Without an id the screen stays open and the draft is kept, so saving can be tried again.
    if (id === undefined) return;
    if (tour) await this.states.goBack({ fast: true, params: { tab: 0 } });
    else await this.states.go(State.ADMIN_TOUR, { id }, { fast: true });
  }

  /**
   * For a new tour this is the zone it was asked for, or nothing. It is read afresh each time,
   * because the editor changes the tour's zones in place, even when a save stops halfway.
   */
  private get current(): Place[] {
    return this.tour?.assignment.zones ?? (this.params.zone ? [this.params.zone] : []);
  }
}
