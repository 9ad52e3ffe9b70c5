import { Directive, DoCheck, Input, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { attach, attachOutline, chatbubbles, chatbubblesOutline } from 'ionicons/icons';
import { CaseDAO, type CaseOrJob } from 'core/module/cases/CaseDAO';
import { CaseJob } from 'core/module/cases/CaseJob';
import { CaseNews } from 'core/module/cases/CaseNews';
import type { CasePart } from 'core/module/cases/CaseRecord';
import type { CommentThread } from 'core/module/comments/CommentDAO';
import { VibrationService } from 'core/utils/phone/VibrationService';
import type { Tab } from 'core/utils/tabs/TabBar';
import { type LockableScreen, Time } from 'core/utils/time/Time';

addIcons({ attach, attachOutline, chatbubbles, chatbubblesOutline });

/** Base of the components that show a case or one of its jobs, with comments and files. */
@Directive()
export abstract class CaseOrJobDirective<T extends CaseOrJob> implements DoCheck, LockableScreen {
  /** From then on the component follows it by itself. */
  @Input({ required: true }) entry!: T;
  readonly comments: Tab = { title: 'COMMENTS', icon: 'chatbubbles-outline', opensAt: 'end' };
  readonly files: Tab = { title: 'FILES', icon: 'attach-outline' };
  thread!: CommentThread;
  controlsLocked?: boolean;
  protected readonly cases = inject(CaseDAO);
  protected readonly time = inject(Time);
  protected readonly vibration = inject(VibrationService);
  private readonly news = inject(CaseNews);

  /** The one that is shown. */
  abstract tab: Tab;

  ngDoCheck(): void {
    this.entry = this.cases.current(this.entry);
    if (this.thread?.owner !== this.entry) this.thread = this.cases.threadOf(this.entry);
    this.comments.badge = this.entry.comments?.length || undefined;
    if (this.tab !== this.comments) return;
    const theCase = this.entry instanceof CaseJob ? this.entry.case : this.entry;
    this.news.forget(theCase?.id, this.entry.comments);
  }

  /** For the number on its tab. */
  protected count(part: CasePart): void {
    if (!this.cases.isWanted(this.entry, part)) return;
    this.cases.fetchPart(this.entry, part).catch(() => undefined); // the tab tries again
  }
}
