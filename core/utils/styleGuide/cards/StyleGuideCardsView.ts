/*
 * Holds the state of the page with the sample cards: a long list of jobs, the search text, the
 * marked job and whether a card is open. remove and moveUp change the one jobs array in place; no
 * new array is made.
 */
import { Component, inject } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { clipboardOutline, createOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { SearchFilterPipe } from 'core/utils/filters/SearchFilterPipe';
import { LongList } from 'core/utils/lists/LongList';
import { Scroll } from 'core/utils/Scroll';
import { SearchField } from 'core/utils/search/SearchField';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';
import { SampleJob, sampleJobs } from 'core/utils/styleGuide/sampleJobs';

addIcons({ clipboardOutline, createOutline });

@Component({
  selector: 'style-guide-cards-view',
  imports: [FoldCard, HeaderTitleElement, IonButton, IonContent, IonIcon, LongList, SearchField, SearchFilterPipe],
  templateUrl: './StyleGuideCardsView.html',
})
export class StyleGuideCardsView {
  readonly scroll = inject(Scroll);
  readonly text = LoremIpsum;
  readonly jobs = sampleJobs();
  /**
   * Names of SampleJob fields as plain strings: the compiler does not notice when a field is
   * renamed.
   */
  readonly searched = ['name', 'place'];
  search = '';
  isOpen = false;
  marked?: SampleJob;

  /**
   * Looks for the object itself, so the job must come from jobs; a copy with the same id is not
   * found.
   */
  remove(job: SampleJob): void {
    this.jobs.splice(this.jobs.indexOf(job), 1);
  }

  /** As a case does that has just changed. */
  moveUp(job: SampleJob): void {
    // Has to come first: [A, B, C] becomes [A, B] and then [C, A, B]. After unshift, indexOf would
    // find the new place at the front and take that one out again.
    this.remove(job);
    this.jobs.unshift(job);
  }
}
