import { Injectable, inject } from '@angular/core';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

const FRESH_MS = 5 * 60 * 1000;

/** Brings the list up to date. Without a connection the user sees the one that he has. */
@Injectable({ providedIn: 'root' })
export class CasesPreloader extends ControllerPreloader {
  private readonly cases = inject(CaseDAO);

  protected override async forward(canceller: Promise<void>): Promise<void> {
    const loadedAt = this.cases.getCases()?.created;
    if (loadedAt && Date.now() - loadedAt < FRESH_MS) return;
    await this.cases.fetchCases(canceller).catch(() => undefined);
  }
}
