/*
 * Keeps two lists for a site, its latest incidents and its most frequent types, each loaded when
 * opened and dropped when closed. Both requests go through one helper, which runs them under the
 * locker and turns a failure into undefined. Opening a list again therefore asks again.
 */
import { Component, Input, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import { IncidentDAO, type IncidentFrequency } from 'core/module/incident/IncidentDAO';
import type { Zone } from 'core/module/zone/Zone';
import { DateAndTimeCommaSeperatedPipe } from 'core/utils/filters/DateAndTimeCommaSeperatedPipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

const MOST_INCIDENTS = 10;
const MOST_TYPES = 5;

/** What has happened at a site, asked for when the user wants to see it. */
@Component({
  selector: 'zone-incidents',
  imports: [DateAndTimeCommaSeperatedPipe, LabelPipe, TextTruncate, TranslatePipe, UserNamePipe],
  templateUrl: './ZoneIncidents.html',
  styles: ':host { display: contents; }',
})
export class ZoneIncidents {
  @Input({ required: true }) zone!: Zone;
  /** Nothing while the list is closed. */
  lastIncidents?: Incident[];
  topIncidents?: IncidentFrequency[];
  private readonly incidents = inject(IncidentDAO);
  private readonly locker = inject(AsyncActionLocker);

  async openLastOccurrences(): Promise<void> {
    // The list itself is the open flag. An empty array also counts as open, so the next tap closes
    // it.
    if (this.lastIncidents) this.lastIncidents = undefined;
    else {
      const latest = await this.load((canceller) => this.incidents.getLastIncidents(this.zone, canceller));
      // After a failed load this stays undefined: the list remains closed and the next tap tries
      // again.
      this.lastIncidents = latest?.slice(0, MOST_INCIDENTS);
    }
  }

  async openMostFrequentlyOccurrences(): Promise<void> {
    if (this.topIncidents) this.topIncidents = undefined;
    else {
      const types = await this.load((canceller) => this.incidents.getMostFrequentIncidents(this.zone, canceller));
      // Sorted before the cut, or a frequent type far down the answer would be lost: amounts 2, 9,
      // 4 become 9, 4, 2, and then at most five are kept.
      this.topIncidents = types?.sort((a, b) => b.amount - a.amount).slice(0, MOST_TYPES);
    }
  }

  /**
   * A rejected request resolves to undefined, so the callers need no error handling of their own,
   * only the ?. on the result.
   */
  private async load<T>(request: (canceller: Promise<void>) => Promise<T>): Promise<T | undefined> {
    const options = { showToastOnLostConnection: true, stopProgressOnSuccess: true };
    return this.locker.load(request, options).catch(() => undefined); // the user has been told
  }
}
