/*
 * Shows one case in tabs and lets its owner start and finish it. The rights and the buttons follow
 * from getters on `entry`, so no status is kept here that could differ from the case. On each
 * check the tab objects get their badge and visibility, and the two actions send their step
 * through `CaseDAO`.
 */
import { Component, EventEmitter, OnInit, Output, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { alertCircle, briefcase, briefcaseOutline, cube, cubeOutline } from 'ionicons/icons';
import type { Case } from 'core/module/cases/Case';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { CaseIncidents } from 'core/module/cases/ui/case/CaseIncidents';
import { CaseJobs } from 'core/module/cases/ui/case/CaseJobs';
import { CaseOrJobDirective } from 'core/module/cases/ui/case/CaseOrJobDirective';
import { caseFacts } from 'core/module/cases/ui/facts';
import { HistoryDirective } from 'core/module/changes/ui/HistoryDirective';
import { CommentsDirective } from 'core/module/comments/ui/CommentsDirective';
import { NewCommentDirective } from 'core/module/comments/ui/NewCommentDirective';
import { FilesDirective2 } from 'core/module/file/ui/FilesDirective2';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { PartUpdate } from 'core/module/parts/ui/PartUpdate';
import { PhotoButton } from 'core/module/parts/ui/PhotoButton';
import { Status } from 'core/module/status/Status';
import { type Fact, FactList } from 'core/utils/lists/FactList';
import { PopupService } from 'core/utils/popup/PopupService';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ alertCircle, briefcase, briefcaseOutline, cube, cubeOutline });

/** A case with everything that belongs to it, on a screen or in a dialog. Most of it is for its editor only. */
@Component({
  selector: 'case',
  imports: [
    CaseIncidents,
    CaseJobs,
    CommentsDirective,
    FactList,
    FilesDirective2,
    HeaderTitleElement,
    HistoryDirective,
    IonButton,
    IonContent,
    IonFooter,
    NewCommentDirective,
    PartUpdate,
    PhotoButton,
    TabBar,
    TranslatePipe,
  ],
  templateUrl: './CaseDirective.html',
  styles: ':host { display: contents; }',
})
export class CaseDirective extends CaseOrJobDirective<Case> implements OnInit {
  @Output() readonly chooseJob = new EventEmitter<CaseJob>();
  readonly details: Tab = { title: 'CASE', icon: 'cube-outline' };
  readonly jobs: Tab = { title: 'JOBS', icon: 'briefcase-outline' };
  readonly incidents: Tab = { title: 'INCIDENTS', icon: 'alert-circle-outline' };
  /**
   * The order matters: `ngDoCheck` treats the first two as open to everybody and the rest as the
   * owner's, so a new tab has to go on the right side of that border.
   */
  readonly tabs = [this.details, this.jobs, this.comments, this.incidents, this.files, this.changes];
  tab = this.details;
  private readonly popups = inject(PopupService);

  get facts(): Fact[] {
    return caseFacts(this.entry);
  }

  get isOwn(): boolean {
    return this.cases.isOwn(this.entry);
  }

  get canStart(): boolean {
    return this.isOwn && this.entry.status === Status.NOT_STARTED;
  }

  /**
   * All jobs have to be finished first: with 2 of 3 done this is false, with 3 of 3 true. A case
   * with an empty job list and a count of 0 can be finished too.
   */
  get canFinish(): boolean {
    const { status, finishedJobs, jobs } = this.entry;
    return this.isOwn && status === Status.STARTED && finishedJobs === jobs?.length;
  }

  /**
   * Done here and not in a constructor, because Angular has set the inputs by now and `isOwn`
   * needs the entry. Others don't see the comments tab, so nothing is fetched for them.
   */
  ngOnInit(): void {
    if (this.isOwn) this.count('comments');
  }

  /**
   * Runs at every change detection, so it must stay cheap. A count of 0 becomes `undefined`, which
   * leaves the tab without a badge.
   */
  override ngDoCheck(): void {
    super.ngDoCheck();
    this.jobs.badge = this.entry.jobs?.length || undefined;
    for (const tab of this.tabs.slice(2)) tab.isHidden = !this.isOwn;
  }

  /**
   * A truthy answer from `lockControls` ends the call before anything vibrates or is sent.
   */
  startCase(): void {
    if (this.time.lockControls(this)) return;
    this.vibration.short();
    void this.cases.changeCase(this.entry, 'start');
  }

  /**
   * A declined prompt returns before any change is sent.
   */
  async closeCase(): Promise<void> {
    if (!(await this.popups.confirm({ titleI18n: 'FINISH_CASE', templateI18n: 'FINISH_CASE_PROMPT' }))) return;
    this.vibration.short();
    await this.cases.changeCase(this.entry, 'done');
  }
}
