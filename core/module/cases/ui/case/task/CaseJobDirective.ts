import { Component, DoCheck, Input, OnInit, inject } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { attach, attachOutline, chatbubbles, chatbubblesOutline, list, listOutline } from 'ionicons/icons';
import type { CaseStep } from 'core/module/cases/CaseBroker';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { CaseNews } from 'core/module/cases/CaseNews';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { CaseFacts } from 'core/module/cases/ui/CaseFacts';
import { CasePartUpdate } from 'core/module/cases/ui/CasePartUpdate';
import { CasePhotoButton } from 'core/module/cases/ui/CasePhotoButton';
import { type Fact, jobFacts } from 'core/module/cases/ui/facts';
import type { CommentThread } from 'core/module/comments/CommentDAO';
import { CommentsDirective } from 'core/module/comments/ui/CommentsDirective';
import { NewCommentDirective } from 'core/module/comments/ui/NewCommentDirective';
import { FilesDirective2 } from 'core/module/file/ui/FilesDirective2';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Status, type StatusValue } from 'core/module/status/Status';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { type Tab, TabBar } from 'core/utils/tabs/TabBar';
import { type LockableScreen, Time } from 'core/utils/time/Time';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ attach, attachOutline, chatbubbles, chatbubblesOutline, list, listOutline });

interface Step {
  label: KeyOrText;
  step: CaseStep;
}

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
    CaseFacts,
    CasePartUpdate,
    CasePhotoButton,
    CommentsDirective,
    FilesDirective2,
    HeaderTitleElement,
    IonButton,
    IonContent,
    IonFooter,
    NewCommentDirective,
    TabBar,
    TranslatePipe,
  ],
  templateUrl: './CaseJobDirective.html',
  styles: ':host { display: contents; }',
})
export class CaseJobDirective implements DoCheck, LockableScreen, OnInit {
  /** From then on the component follows the job by itself. */
  @Input({ required: true }) entry!: CaseJob;
  readonly details: Tab = { title: 'JOB', icon: 'list-outline' };
  readonly comments: Tab = { title: 'COMMENTS', icon: 'chatbubbles-outline', opensAt: 'end' };
  readonly files: Tab = { title: 'FILES', icon: 'attach-outline' };
  readonly tabs = [this.details, this.comments, this.files];
  tab = this.details;
  thread!: CommentThread;
  controlsLocked?: boolean;
  private readonly cases = inject(CaseDAO);
  private readonly news = inject(CaseNews);
  private readonly time = inject(Time);
  private readonly vibration = inject(VibrationService);

  get facts(): Fact[] {
    return jobFacts(this.entry);
  }

  /** What the user can do with it now; nothing at all with the job of somebody else. */
  get steps(): Step[] | undefined {
    const { owner, status } = this.entry;
    return !owner || this.cases.isOwn(this.entry) ? ((status && STEPS[status]) ?? []) : undefined;
  }

  get secondaryTitle(): KeyOrText | undefined {
    if (this.tab === this.details) return undefined;
    return this.tab === this.files ? 'ATTACHMENTS' : this.tab.title;
  }

  /** For the numbers on the tabs. */
  ngOnInit(): void {
    for (const part of ['files', 'comments'] as const) {
      if (!this.cases.isWanted(this.entry, part)) continue;
      this.cases.fetchPart(this.entry, part).catch(() => undefined); // their tab tries again
    }
  }

  ngDoCheck(): void {
    this.entry = this.cases.current(this.entry);
    if (this.thread?.owner !== this.entry) this.thread = this.cases.threadOf(this.entry);
    this.comments.badge = this.entry.comments?.length || undefined;
    this.files.badge = this.entry.files?.length || undefined;
    if (this.tab === this.comments) this.news.forget(this.entry.case?.id, this.entry.comments);
  }

  changeJobStatus(step: CaseStep): void {
    if (this.time.lockControls(this)) return;
    this.vibration.short();
    void this.cases.changeJob(this.entry, step);
  }
}
