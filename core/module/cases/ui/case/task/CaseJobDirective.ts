/*
 * Shows one job in tabs and offers the steps that its status allows. `STEPS` maps each status to
 * its buttons, the `steps` getter adds the question of ownership, and a tapped step goes through
 * `changeJobStatus` to `CaseDAO`. When the status of the entry changes, the next check picks the
 * new buttons by itself.
 */
import { Component, OnInit } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { briefcase, briefcaseOutline } from 'ionicons/icons';
import type { CaseStep } from 'core/module/cases/CaseBroker';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { CaseOrJobDirective } from 'core/module/cases/ui/case/CaseOrJobDirective';
import { jobFacts } from 'core/module/cases/ui/facts';
import { CommentsDirective } from 'core/module/comments/ui/CommentsDirective';
import { NewCommentDirective } from 'core/module/comments/ui/NewCommentDirective';
import { FilesDirective2 } from 'core/module/file/ui/FilesDirective2';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { PartUpdate } from 'core/module/parts/ui/PartUpdate';
import { PhotoButton } from 'core/module/parts/ui/PhotoButton';
import { Status, type StatusValue } from 'core/module/status/Status';
import { type Fact, FactList } from 'core/utils/lists/FactList';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ briefcase, briefcaseOutline });

interface Step {
  label: KeyOrText;
  step: CaseStep;
}

/**
 * Shared by the started and the paused state, so both finish a job in the same way.
 */
const DONE: Step = { label: 'DONE', step: 'done' };

/** The last one is the usual one. */
const STEPS: Partial<Record<StatusValue, Step[]>> = {
  [Status.NOT_STARTED]: [{ label: 'START_JOB', step: 'start' }],
  [Status.STARTED]: [{ label: 'PAUSE', step: 'pause' }, DONE],
  [Status.PAUSED]: [{ label: 'CONTINUE', step: 'resume' }, DONE],
  [Status.FINISHED]: [{ label: 'RESUME', step: 'resume' }],
};

/** A job of a case, on a screen or in a dialog. */
@Component({
  selector: 'case-job',
  imports: [
    CommentsDirective,
    FactList,
    FilesDirective2,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    NewCommentDirective,
    PartUpdate,
    PhotoButton,
    TabBar,
    TranslatePipe,
  ],
  templateUrl: './CaseJobDirective.html',
  styles: ':host { display: contents; }',
})
export class CaseJobDirective extends CaseOrJobDirective<CaseJob> implements OnInit {
  readonly details: Tab = { title: 'JOB', icon: 'briefcase-outline' };
  readonly tabs = [this.details, this.comments, this.files];
  tab = this.details;

  get facts(): Fact[] {
    return jobFacts(this.entry);
  }

  /** What the user can do with it now; nothing at all with the job of somebody else. */
  get steps(): Step[] | undefined {
    // A job without an owner is open to everybody. `undefined` means that the job belongs to
    // somebody else, whereas an empty list means that its status offers no step. An own paused job
    // gives "resume" and then "done".
    const { owner, status } = this.entry;
    return !owner || this.cases.isOwn(this.entry) ? ((status && STEPS[status]) ?? []) : undefined;
  }

  /**
   * The details tab needs no second title, and files get a wording of their own instead of the
   * tab's title. Tabs are compared by identity, so `tab` has to be one of the objects in `tabs`.
   */
  get secondaryTitle(): KeyOrText | undefined {
    if (this.tab === this.details) return undefined;
    return this.tab === this.files ? 'ATTACHMENTS' : this.tab.title;
  }

  /**
   * Both parts are requested up front, so that their numbers can appear before the user opens the
   * tabs.
   */
  ngOnInit(): void {
    this.count('files');
    this.count('comments');
  }

  /**
   * With no files loaded, or none there, the badge is `undefined` and not 0.
   */
  override ngDoCheck(): void {
    super.ngDoCheck();
    this.files.badge = this.entry.files?.length || undefined;
  }

  /**
   * The lock comes first, so a tap while the controls are locked neither vibrates nor sends a
   * second step.
   */
  changeJobStatus(step: CaseStep): void {
    if (this.time.lockControls(this)) return;
    this.vibration.short();
    void this.cases.changeJob(this.entry, step);
  }
}
