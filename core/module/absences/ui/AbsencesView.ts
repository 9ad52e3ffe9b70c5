/*
 * Lists the user's absences with his days of leave and leads on to a single absence or to the form
 * for a new one. The list object is taken from the DAO once, and entries sorts what it holds at
 * each reading. A refresh that fails is passed on or kept quiet, depending on whether there is
 * something to show. ABSENCES_UPDATE fetches again for as long as the screen lives.
 */
import { Component, OnDestroy, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { add, airplaneOutline, cloudOfflineOutline } from 'ionicons/icons';
import type { Absence } from 'core/module/absences/Absence';
import { ABSENCES_UPDATE } from 'core/module/absences/ABSENCES_UPDATE';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { AbsenceDirective } from 'core/module/absences/ui/AbsenceDirective';
import { round } from 'core/module/absences/ui/absenceTexts';
import type { VacationContingent } from 'core/module/absences/VacationContingent';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import * as _ from 'core/utils/_';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { HookService } from 'core/utils/HookService';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { numberText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ add, airplaneOutline, cloudOfflineOutline });

/** The user's days of leave and his absences, the one that begins last first. */
@Component({
  selector: 'absences-view',
  imports: [
    AbsenceDirective,
    EmptyList,
    FetchRequest,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    LabelPipe,
    LongList,
    TranslatePipe,
  ],
  templateUrl: './AbsencesView.html',
  styles: `
    .leave {
      margin: 0;
      font-size: 2rem;
      font-weight: 600;
    }
  `,
})
export class AbsencesView implements OnDestroy {
  private readonly dao = inject(AbsenceDAO);
  private readonly states = inject(StateService);
  readonly absences = this.dao.list();
  readonly numberText = numberText;
  hasFailed = false;
  /** Who has an older list can do without the answer. */
  readonly fetch = async (isReload = false): Promise<void> => {
    try {
      await this.dao.refresh();
    } catch (failure) {
      // Set even when the failure is swallowed below, so the screen can still know that the list
      // may be old.
      this.hasFailed = true;
      // A reload that the caller asked for has to report its failure, and so does a first load
      // with no entries. Otherwise the older list stays in sight.
      if (isReload || !this.absences.entries) throw failure;
    }
  };
  readonly abort = () => this.dao.fetchAbort();
  private readonly deregister = inject(HookService).register(ABSENCES_UPDATE, () => this.dao.fetch());

  get entries(): Absence[] {
    return _.latestFirst(this.absences.entries, ({ start }) => start.iso);
  }

  ngOnDestroy(): void {
    this.deregister();
  }

  spent({ days = 0, daysLeft = 0 }: VacationContingent): number {
    // Rounded because fractions do not subtract exactly: 30 - 29.9 gives slightly more than 0.1.
    // Missing numbers count as 0.
    return round(days - daysLeft);
  }

  open({ id: absenceId }: Absence): void {
    void this.states.go(State.ABSENCE, { absenceId });
  }

  create(): void {
    void this.states.go(State.ABSENCE_CREATE);
  }
}
