/*
 * Gathers the clock, the tasks of the next shifts and the protocol in tabs. The shift cases are
 * fetched once at creation, their unfinished tasks are counted, and the counts decide whether the
 * tabs for tours and jobs appear and what their badges say.
 */
import { Component, Input, forwardRef, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  briefcase,
  briefcaseOutline,
  checkmark,
  list,
  listOutline,
  navigate,
  navigateOutline,
  time,
  timeOutline,
} from 'ionicons/icons';
import { ShiftDAO, type UnfinishedTasks } from 'core/module/shifts/ShiftDAO';
import { ShiftTasks } from 'core/module/shifts/ui/ShiftTasks';
import { TimeTrackProtocol } from 'core/module/timetrack/protocol/TimeTrackProtocol';
import { TimeClock } from 'core/module/timetrack/workTimeTrack/ui/TimeClock';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { TabBar, type Tab } from 'core/utils/tabs/TabBar';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({
  briefcase,
  briefcaseOutline,
  checkmark,
  list,
  listOutline,
  navigate,
  navigateOutline,
  time,
  timeOutline,
});

/** Everything about the user's work time, in the tabs of a screen or dialog. */
@Component({
  selector: 'work-time-track',
  imports: [
    // Its tasks lead to tours, which clock the work time: each of these files needs the others.
    forwardRef(() => ShiftTasks),
    IonContent,
    IonIcon,
    TabBar,
    TimeClock,
    TimeTrackProtocol,
    TranslatePipe,
  ],
  templateUrl: './WorkTimeTrackPanel.html',
  styles: ':host { display: contents }',
})
export class WorkTimeTrackPanel {
  @Input() showCheckPointMessage = false;
  readonly user = inject(UserDAO).getCurrent();
  readonly times = inject(WorkTimeTrackDAO);
  private readonly shifts = inject(ShiftDAO);
  readonly shiftCases = this.shifts.getNext();
  /**
   * One entry for each shift case. It must stay above tours and jobs: fields are initialised in
   * order, and taskTab reads it.
   */
  private readonly unfinished = this.shiftCases.map((one) => this.shifts.findAndAssignTaskCases(one));
  readonly clock: Tab = { title: 'TIME_CLOCK', icon: 'time-outline' };
  readonly tours = this.taskTab('TOURS', 'navigate-outline', 'tours');
  readonly jobs = this.taskTab('JOBS', 'briefcase-outline', 'jobs');
  readonly protocol: Tab = { title: 'PROTOCOL', icon: 'list-outline' };
  readonly tabs = [this.clock, this.tours, this.jobs, this.protocol];
  /**
   * The same object as in tabs, not a copy; the screen's header takes its title from here.
   */
  tab = this.clock;
  /**
   * Arrow functions keep this when they are passed on as plain values.
   */
  readonly fetch = () => this.times.list();
  readonly abort = () => this.times.cancel('list');

  /**
   * No count at all hides the tab, whereas a count of 0 keeps it with a checkmark. Counts of 2,
   * undefined and 1 give the badge 3; a single 0 gives the checkmark; only undefined, or no shift,
   * hides the tab.
   */
  private taskTab(title: Tab['title'], icon: string, kind: keyof UnfinishedTasks): Tab {
    const counts = _.removeNil(this.unfinished.map((one) => one[kind]));
    const count = counts.reduce((sum, one) => sum + one, 0);
    return { title, icon, isHidden: !counts.length, badge: count || 'checkmark' };
  }
}
