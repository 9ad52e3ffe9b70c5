/*
 * Shows a thousand sample jobs in a modal, with a search field and rows that can be marked. The
 * typed text is bound to search, the searchFilter pipe applies it to the jobs, and longList
 * renders what is left. A tap puts the job of the row into chosen, and each row compares its own
 * job with that to know whether it is marked.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { SearchFilterPipe } from 'core/utils/filters/SearchFilterPipe';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { SearchField } from 'core/utils/search/SearchField';
import { SampleJob, sampleJobs } from 'core/utils/styleGuide/sampleJobs';

addIcons({ createOutline });

@Component({
  selector: 'long-list-dialog',
  imports: [IonContent, IonIcon, LongList, ModalHeader, SearchField, SearchFilterPipe, TapRow],
  template: `
    <modal-header title="Tausend Zeilen" (close)="modal.close()" />
    <ion-content>
      <div class="screen">
        <search-field [(search)]="search" />
        <ul class="list">
          <tap-row
            *longList="let job of jobs | searchFilter: search : searched"
            [title]="job.name"
            [isMarked]="job === chosen"
            (tap)="chosen = job"
          >
            <span class="row-note">{{ job.place }}</span>
            <button rowEnd type="button" class="link" [attr.aria-label]="job.name + ' bearbeiten'">
              <ion-icon name="create-outline" aria-hidden="true" />
            </button>
          </tap-row>
        </ul>
      </div>
    </ion-content>
  `,
})
export class LongListDialog {
  /**
   * The template calls close on it without an argument, so the chosen job does not leave the
   * dialog this way.
   */
  readonly modal = inject(ModalHandle);
  /**
   * A new array for each dialog, so a job chosen in an earlier one is never identical to one of
   * these.
   */
  readonly jobs = sampleJobs();
  readonly searched = ['name', 'place'];
  search = '';
  /**
   * Undefined until the first tap, so no row is marked. It holds a single job: a tap on another
   * row moves the mark.
   */
  chosen?: SampleJob;
}
