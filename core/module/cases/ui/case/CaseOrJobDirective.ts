/*
 * Gives the case and job components their shared services, the files tab and the handling of news.
 * While the comments tab is open, each check tells `CaseNews` to forget what the user is now
 * seeing. Subclasses that override `ngDoCheck` have to call this one, or the news would stay.
 */
import { Directive, inject } from '@angular/core';
import { CaseDAO, type CaseOrJob, type CasePart } from 'core/module/cases/CaseDAO';
import { CaseJob } from 'core/module/cases/CaseJob';
import { CaseNews } from 'core/module/cases/CaseNews';
import { PartsDirective } from 'core/module/parts/ui/PartsDirective';
import { VibrationService } from 'core/utils/phone/VibrationService';
import type { Tab } from 'core/utils/tabs/TabBar';
import { type LockableScreen, Time } from 'core/utils/time/Time';

/** Base of the components that show a case or one of its jobs, with comments and files. */
@Directive()
export abstract class CaseOrJobDirective<T extends CaseOrJob> extends PartsDirective<T> implements LockableScreen {
  readonly files: Tab = { title: 'FILES', icon: 'attach-outline' };
  controlsLocked?: boolean;
  protected readonly cases = inject(CaseDAO);
  /**
   * Has to stand after `cases`, since field initialisers run from top to bottom.
   */
  protected readonly dao = this.cases;
  protected readonly time = inject(Time);
  protected readonly vibration = inject(VibrationService);
  private readonly news = inject(CaseNews);

  override ngDoCheck(): void {
    super.ngDoCheck();
    if (this.tab !== this.comments) return;
    // News is kept under the id of the case, so for a job the id of its parent is used.
    const theCase = this.entry instanceof CaseJob ? this.entry.case : this.entry;
    this.news.forget(theCase?.id, this.entry.comments);
  }

  /** For the number on its tab. */
  protected count(part: CasePart): void {
    if (!this.cases.isWanted(this.entry, part)) return;
    this.cases.fetchPart(this.entry, part).catch(() => undefined); // the tab tries again
  }
}
