/*
 * Shows one shift case on up to three tabs and keeps it current while it is on screen. A timer
 * ticks the case once a second, and each change detection asks ShiftDAO whether another object now
 * stands for the same case. If so, that object replaces the input and its tasks are counted again.
 * The count decides whether the tours and jobs tabs are hidden and what badge they carry, and
 * hasTasks is read from those same tabs.
 */
import { Component, DoCheck, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  briefcase,
  briefcaseOutline,
  checkmark,
  globeOutline,
  navigate,
  navigateOutline,
  people,
  peopleOutline,
} from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { hourOf, type ShiftCase, type ShiftTime } from 'core/module/shifts/ShiftCase';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { SwapRequestFacts } from 'core/module/shifts/ui/market/SwapRequestFacts';
import { ShiftActions } from 'core/module/shifts/ui/shift/ShiftActions';
import { ShiftFact } from 'core/module/shifts/ui/shift/ShiftFact';
import { ShiftTasks } from 'core/module/shifts/ui/ShiftTasks';
import { Status } from 'core/module/status/Status';
import { UserDAO } from 'core/module/user/UserDAO';
import { DurationPipe } from 'core/utils/filters/DurationPipe';
import { PrettyWeekdayAndDatePipe } from 'core/utils/filters/PrettyWeekdayAndDatePipe';
import { UserNamePipe } from 'core/utils/filters/UserNamePipe';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({
  briefcase,
  briefcaseOutline,
  checkmark,
  globeOutline,
  navigate,
  navigateOutline,
  people,
  peopleOutline,
});

/** A shift with everything that is known of it, its tours and jobs, and what the user can do about it. */
@Component({
  selector: 'shift-case-details',
  imports: [
    DurationPipe,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    PrettyWeekdayAndDatePipe,
    ShiftFact,
    ShiftTasks,
    SwapRequestFacts,
    TabBar,
    TextTruncate,
    TranslatePipe,
    UserNamePipe,
  ],
  templateUrl: './ShiftCaseDetails.html',
  styleUrl: './ShiftCaseDetails.scss',
})
export class ShiftCaseDetails implements DoCheck, OnDestroy, OnInit {
  /** From then on the component follows it by itself. */
  @Input({ required: true }) entry!: ShiftCase;
  readonly hourOf = hourOf;
  readonly details: Tab = { title: 'SHIFT', icon: 'people-outline' };
  readonly tours: Tab = { title: 'TOURS', icon: 'navigate-outline', isHidden: true };
  readonly jobs: Tab = { title: 'JOBS', icon: 'briefcase-outline', isHidden: true };
  readonly tabs = [this.details, this.tours, this.jobs];
  tab = this.details;
  readonly actions = inject(ShiftActions);
  private readonly shifts = inject(ShiftDAO);
  private readonly user = inject(UserDAO).getCurrent();
  /**
   * The arrow function looks up entry at each tick. It can therefore be set up before the input
   * has arrived, and it ticks the new case once ngDoCheck has swapped it.
   */
  private readonly timer = setInterval(() => this.entry.tick(), 1000);

  get isOwn(): boolean {
    return !!this.user && this.entry.isAssignedTo(this.user);
  }

  get hasTasks(): boolean {
    return !this.tours.isHidden || !this.jobs.isHidden;
  }

  get times(): { label: KeyOrText; time: ShiftTime }[] {
    return [
      { label: 'STARTS_AT', time: this.entry.start },
      { label: 'ENDS_AT', time: this.entry.end },
    ];
  }

  get staffing(): string {
    const { applications, shift } = this.entry;
    // A missing list or shift counts as 0. Two applications for three required workers give
    // 'energized', three for three 'balanced', and so does a case without a shift, as 0 is not
    // below 0.
    return (applications?.length ?? 0) < (shift?.requiredWorkers ?? 0) ? 'energized' : 'balanced';
  }

  get answer(): { text: KeyOrText; colour: string } | undefined {
    const status = this.entry.ownApplication?.status;
    if (!status) return undefined;
    // Only a pending application has a text of its own; otherwise the key is the status in
    // capitals, so 'rejected' becomes REJECTED.
    const text = status === Status.PENDING ? 'WAITING_FOR_APPROVAL' : status.toUpperCase();
    return { text, colour: status === Status.APPROVED ? 'balanced' : 'energized' };
  }

  ngOnInit(): void {
    // The interval fires for the first time after a second, so the case is ticked here before the
    // first rendering.
    this.entry.tick();
    this.countTasks();
  }

  ngDoCheck(): void {
    // Compared by identity: the same object means there is nothing to do, which keeps this cheap
    // although it runs at each change detection.
    const current = this.shifts.current(this.entry);
    if (current === this.entry) return;
    // A list that was loaded anew knows the tasks of the next shifts only.
    const [shift, former] = [current.shift, this.entry.shift];
    // Only jobs is tested, but both lists are taken over together. Without this the tabs of an
    // open shift could vanish after a reload.
    if (shift && !shift.jobs) [shift.tours, shift.jobs] = [former?.tours, former?.jobs];
    this.entry = current;
    this.countTasks();
  }

  ngOnDestroy(): void {
    // Without this the interval would go on ticking the case after the component is gone.
    clearInterval(this.timer);
  }

  private countTasks(): void {
    const unfinished = this.shifts.findAndAssignTaskCases(this.entry);
    for (const kind of ['tours', 'jobs'] as const) {
      // Undefined and 0 differ: undefined hides the tab, 0 shows it with a checkmark, and 3 shows
      // it with the number 3.
      this[kind].isHidden = unfinished[kind] === undefined;
      this[kind].badge = unfinished[kind] || 'checkmark';
    }
  }
}
