import { Component, Input, OnChanges, SimpleChange, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { timeOutline } from 'ionicons/icons';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { TimeSpan } from 'core/module/timetrack/protocol/TimeSpan';
import { wallClock } from 'core/module/timetrack/protocol/wallClock';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import * as _ from 'core/utils/_';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { FullDateNamePipe } from 'core/utils/filters/FullDateNamePipe';
import { MsToHoursWithoutSecondsPipe } from 'core/utils/filters/MsToHoursWithoutSecondsPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { Scroll } from 'core/utils/Scroll';
import { Time } from 'core/utils/time/Time';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ timeOutline });

/** Lets the screen come to rest. */
const FETCH_AFTER_MS = 500;

interface Day {
  /** Its midnight, as a text that can be sorted. */
  date: string;
  times: WorkTimeTrack[];
}

/** The running time and those of the last days, the newest day first. */
@Component({
  selector: 'time-track-protocol',
  imports: [EmptyList, FetchRequest, FullDateNamePipe, MsToHoursWithoutSecondsPipe, TimeSpan, TranslatePipe],
  templateUrl: './TimeTrackProtocol.html',
  styleUrl: './TimeTrackProtocol.scss',
})
export class TimeTrackProtocol implements OnChanges {
  /** The one that runs. */
  @Input() timeTrack?: WorkTimeTrack | null;
  /** Without it only the running time is shown. */
  @Input() fnFetch?: () => Promise<WorkTimeTrack[]>;
  @Input() fnAbort?: () => void;
  @Input() timeLocale: KeyOrText = 'WORK_TIME';
  days: Day[] = [];
  isEmpty = false;
  private readonly scroll = inject(Scroll);
  private readonly shifts = inject(ShiftDAO);
  private readonly time = inject(Time);
  private fetched?: WorkTimeTrack[];
  /** Clocked while the list is shown; each stays there with its end. */
  private own: WorkTimeTrack[] = [];

  ngOnChanges({ timeTrack }: { timeTrack?: SimpleChange }): void {
    if (!timeTrack || !this.fetched) return;
    // One without an end has never run, as the server says.
    this.own = this.own.filter(({ end }) => end);
    this.arrange();
  }

  readonly load = async (): Promise<void> => {
    [this.fetched, this.own, this.days, this.isEmpty] = [undefined, [], [], false];
    void this.scroll.up();
    if (this.fnFetch) await this.time.delay(FETCH_AFTER_MS);
    this.fetched = (await this.fnFetch?.()) ?? [];
    this.arrange();
  };

  private arrange(): void {
    const { timeTrack } = this;
    if (timeTrack && !this.own.includes(timeTrack)) {
      timeTrack.shiftCases = this.shifts.getNext().filter(({ started }) => started);
      this.own.unshift(timeTrack);
    }
    // The running one is known better here than on the server.
    const times = [...this.own, ...this.fetched!.filter(({ end }) => end)];
    const days = _.groupBy(times, ({ start }) => wallClock(start).startOf('day').toISOString());
    const newestFirst = Object.keys(days).sort().reverse();
    this.days = newestFirst.map((date) => ({ date, times: days[date] }));
    this.isEmpty = !!this.fnFetch && !this.days.length;
  }
}
