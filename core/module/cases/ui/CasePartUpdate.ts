import { Component, Input, inject } from '@angular/core';
import { CaseDAO, type CaseOrJob } from 'core/module/cases/CaseDAO';
import type { CasePart } from 'core/module/cases/CaseRecord';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';

/**
 * Below the comments, files and so on of a case or job: loads them when they are opened, and whenever the case was
 * loaded anew, which brings another object.
 */
@Component({
  selector: 'case-part-update',
  imports: [FetchRequest],
  template: `
    @for (one of [place]; track one) {
      <fetch-request [fnFetch]="fetch" [fnAbort]="abort" [fetchOnLoad]="true" />
    }
  `,
})
export class CasePartUpdate {
  @Input({ required: true }) place!: CaseOrJob;
  @Input({ required: true }) part!: CasePart;
  private readonly cases = inject(CaseDAO);
  readonly fetch = (isReload = false) =>
    isReload || this.cases.isWanted(this.place, this.part) ? this.cases.fetchPart(this.place, this.part) : undefined;
  readonly abort = () => this.cases.cancelPart(this.place, this.part);
}
