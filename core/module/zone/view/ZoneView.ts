/*
 * Ties a site's screen together: it builds the menu from the site, the user and several counts,
 * opens the chosen screen and has ZoneExit ask about running time before the user leaves. Site,
 * user and screen params are taken once, when the view is built, and serve as the reference when
 * another site opens meanwhile. Entering follows the schedules and takes over the back button;
 * leaving undoes both.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  alertCircleOutline,
  briefcaseOutline,
  calendarOutline,
  callOutline,
  cubeOutline,
  folderOutline,
  keyOutline,
  locationOutline,
  mailOutline,
  navigateOutline,
  stopwatchOutline,
} from 'ionicons/icons';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { followSchedules } from 'core/module/schedule/followSchedules';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Contact } from 'core/module/zone/Contact';
import { ContactsPopup } from 'core/module/zone/view/ContactsPopup';
import { siteTasks } from 'core/module/zone/view/siteTasks';
import { ZoneBox } from 'core/module/zone/view/ZoneBox';
import { ZoneExit } from 'core/module/zone/view/ZoneExit';
import { ZoneIncidents } from 'core/module/zone/view/ZoneIncidents';
import { zoneMenu, type ZoneMenuEntry } from 'core/module/zone/view/zoneMenu';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
import { BackButtonService } from 'core/utils/BackButtonService';
import { LineBreakToHtmlPipe } from 'core/utils/filters/LineBreakToHtmlPipe';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({
  alertCircleOutline,
  briefcaseOutline,
  calendarOutline,
  callOutline,
  cubeOutline,
  folderOutline,
  keyOutline,
  locationOutline,
  mailOutline,
  navigateOutline,
  stopwatchOutline,
});

/** The home of whoever works at a site. */
@Component({
  selector: 'zone-view',
  imports: [
    HeaderTitleElement,
    IonContent,
    IonIcon,
    LineBreakToHtmlPipe,
    TextTruncate,
    TranslatePipe,
    ZoneBox,
    ZoneIncidents,
  ],
  templateUrl: './ZoneView.html',
})
export class ZoneView {
  /**
   * Fixed at construction: after a scan has led to the next site, this is still the one the view
   * was opened for.
   */
  readonly oZone = inject(ZoneDAO).getCurrent();
  readonly oUser = inject(UserDAO).getCurrent();
  readonly zoneService = inject(ZoneService);
  /** Begun and not done yet. */
  nStartedTasks?: number;
  private readonly backButton = inject(BackButtonService);
  private readonly cases = inject(CaseDAO);
  private readonly exit = inject(ZoneExit);
  private readonly memos = inject(MemoDAO);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  /**
   * Kept for its identity. goBack compares it with the params of the moment to see whether this
   * screen is still the one shown.
   */
  private readonly params = this.states.getParams();
  /**
   * An arrow function keeps this bound when the back button calls it.
   */
  private readonly onBack = () => void this.goBack();
  /**
   * Ends what followSchedules began; unset until the view has been entered.
   */
  private unfollow?: () => void;

  /**
   * Built anew on each read, so memo and case counts that arrive later show up without further
   * steps.
   */
  get menu(): ZoneMenuEntry[] {
    const { oZone: zone, oUser: user } = this;
    if (!zone || !user) return [];
    const entries = zoneMenu({
      zone,
      user,
      startedTasks: this.nStartedTasks,
      memoCount: this.memos.getMemos(zone)?.countRelevant(),
      caseCount: this.cases.getZoneCases(zone)?.length,
    });
    // An entry without the flag counts as offered; one with false is dropped.
    return entries.filter(({ isOffered = true }) => isOffered);
  }

  beforeEnter(): void {
    // The count is also taken once directly below, so that it does not depend on the first call
    // from the schedules.
    this.unfollow = followSchedules(() => this.countStartedTasks());
    this.countStartedTasks();
    // Not awaited, so entering is not held up; the menu reads the memo count from the DAO whenever
    // it is built.
    if (this.oZone) this.memos.listZone(this.oZone, { isAutomated: true }).catch(() => undefined); // then nobody knows how many there are
  }

  afterEnter(): void {
    this.backButton.setListener(this.onBack);
  }

  beforeLeave(): void {
    this.unfollow?.();
    this.backButton.unSetListener();
  }

  open({ screen, params }: ZoneMenuEntry): void {
    if (!this.oZone) return;
    // Jobs are opened by the service; the other screens get the site's id and whatever the entry's
    // params return at the moment of the tap.
    if (screen === State.ZONE_JOBS) this.zoneService.openJobs();
    else void this.states.go(screen, { zoneId: this.oZone.id, ...params?.() });
  }

  showContactsInfo(contact: Contact): void {
    const { firstName, lastName, positionTitle } = contact;
    // Last name A and first name B give "A, B"; if one is missing, the other stands without a
    // comma.
    void this.popups.create({
      title: [lastName, firstName].filter(Boolean).join(', '),
      subTitle: positionTitle,
      component: ContactsPopup,
      scopeParams: contact,
      closeWithBackButton: true,
      isAlert: true,
      okTextI18n: 'CLOSE',
    });
  }

  async goBack(): Promise<void> {
    // The params are compared after this wait and not before it, since the screen may change while
    // the popup is open. If it has, an agreed stop of the time still takes place, but the step
    // back is left out, as it would start from the wrong screen.
    const mayLeave = await this.exit.mayLeave(this.oZone, this.oUser);
    // A scan leads to the next site also while he is being asked.
    if (mayLeave && this.states.getParams() === this.params) await this.states.goBack();
  }

  /** Who stays at the site need not stop his time there. */
  async mayLeave(siteId?: number): Promise<boolean> {
    // The same site id lets the user through without a question. A call without an id asks,
    // provided the view has a site whose time runs and the user has the permission.
    return siteId === this.oZone?.id || this.exit.mayLeave(this.oZone, this.oUser);
  }

  /**
   * Updates the jobs and tours first, because the number is read from their started tasks.
   * siteTasks keeps one task per id: a started task that is found both among the jobs and at a
   * checkpoint counts once.
   */
  private countStartedTasks(): void {
    if (!this.oZone) return;
    this.oZone.jobs?.update();
    this.oZone.tours?.update();
    this.nStartedTasks = siteTasks(this.oZone, ({ available }) => available.started).length;
  }
}
