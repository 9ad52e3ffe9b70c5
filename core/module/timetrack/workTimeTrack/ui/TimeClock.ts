/*
 * Shows the clock for the current user, with his next shifts and, if wanted, a protocol of the
 * latest times. User and shifts are read once, when the component is created, while the two
 * getters are evaluated anew whenever they are read. Clocking and listing go through the shared
 * WorkTimeTrackDAO.
 */
import { Component, EventEmitter, Input, Output, booleanAttribute, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { personCircleOutline } from 'ionicons/icons';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCaseCard } from 'core/module/shifts/ui/ShiftCaseCard';
import { TimeTrackEditor } from 'core/module/timetrack/editor/TimeTrackEditor';
import { TimeTrackPreview } from 'core/module/timetrack/preview/TimeTrackPreview';
import { TimeTrackProtocol } from 'core/module/timetrack/protocol/TimeTrackProtocol';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { UserNameInformalPipe } from 'core/utils/filters/UserNameInformalPipe';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ personCircleOutline });

/** Where the user clocks in and out, below the shifts that he works now or next. */
@Component({
  selector: 'time-clock',
  imports: [
    IonIcon,
    ShiftCaseCard,
    TimeTrackEditor,
    TimeTrackPreview,
    TimeTrackProtocol,
    TranslatePipe,
    UserNameInformalPipe,
  ],
  templateUrl: './TimeClock.html',
  styleUrl: './TimeClock.scss',
})
export class TimeClock {
  /**
   * With booleanAttribute the bare attribute in a template is enough: an empty string becomes
   * true, the text "false" becomes false.
   */
  @Input({ transform: booleanAttribute }) startDisabled = false;
  @Input({ transform: booleanAttribute }) stopDisabled = false;
  /** Works without a connection: the server is told by the queue. */
  @Input({ transform: booleanAttribute }) offline = false;
  /** Lists the latest times, too, not only the running one. */
  @Input({ transform: booleanAttribute }) showProtocol = false;
  @Output() readonly success = new EventEmitter<void>();
  readonly user = inject(UserDAO).getCurrent();
  readonly shiftCases = inject(ShiftDAO).getNext();
  readonly times = inject(WorkTimeTrackDAO);
  readonly fetch = () => this.times.list();
  /**
   * The name has to be the one under which the DAO's list() makes its request cancellable.
   */
  readonly abort = () => this.times.cancel('list');

  /**
   * Needs at least one shift case. A shift that begins at this very millisecond is no longer
   * ahead.
   */
  get isShiftAhead(): boolean {
    return this.shiftCases[0].start.stamp! > Date.now();
  }

  /**
   * Only the first case counts. If there is none, or it cannot be started yet or has been started,
   * the plain label for the work time is used.
   */
  get startLocale(): KeyOrText {
    const [next] = this.shiftCases;
    return next?.canBeStarted && !next.started ? 'START_SHIFT' : 'START_TIME_TRACK';
  }
}
