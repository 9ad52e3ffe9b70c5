/*
 * Lists the tours assigned to one zone, which comes from the navigation parameters, and leads on
 * to a single tour or to the form for a new one. The list function loads the tours and keeps those
 * of the zone in a field; the getter narrows that field by the search text whenever it is read.
 * Without a zone there is nothing to list, and entering the screen leads straight back.
 */
import { Component, OnDestroy, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { navigateOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { Tour } from 'core/module/task/tour/Tour';
import { TourDAO } from 'core/module/task/tour/TourDAO';
import type { Zone } from 'core/module/zone/Zone';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { SearchField } from 'core/utils/search/SearchField';
import { counted } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ navigateOutline });

/** The tours of a site, for whoever sets them up. */
@Component({
  selector: 'admin-tours-view',
  imports: [
    EmptyList,
    FetchRequest,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    LongList,
    SearchField,
    TapRow,
    TranslatePipe,
  ],
  templateUrl: './AdminToursView.html',
})
export class AdminToursView implements OnDestroy {
  /**
   * Undefined until the first load has come through, which is different from an empty list: that
   * one means the zone has no tours.
   */
  tours?: Tour[];
  search = '';
  readonly counted = counted;
  private readonly dao = inject(TourDAO);
  private readonly states = inject(StateService);
  readonly zone = this.states.getParams<{ zone?: Zone | null }>().zone;

  readonly list = async (): Promise<void> => {
    const tours = await this.dao.list();
    // A tour assigned to zones 11 and 12 is listed under either of them. Ids are compared, not
    // objects, since the zone from the parameters need not be the same instance.
    this.tours = tours.filter(({ assignment }) => assignment.zones.some(({ id }) => id === this.zone?.id));
  };
  readonly listAbort = () => this.dao.listAbort();

  get shown(): Tour[] | undefined {
    // Matches against the name alone, so words from a description find nothing.
    return searchFilter(this.tours, this.search, ['name']);
  }

  /** Somebody has come here by an address. */
  afterEnter(): void {
    if (!this.zone) void this.states.goBack({ fast: true });
  }

  /** Who comes back wants to see what he has changed, not what was on its way before. */
  ngOnDestroy(): void {
    this.listAbort();
  }

  openTour({ id }: Tour): void {
    void this.states.go(State.ADMIN_TOUR, { id });
  }

  createTour(): void {
    void this.states.go(State.ADMIN_TOUR_CREATE, { zone: this.zone });
  }
}
