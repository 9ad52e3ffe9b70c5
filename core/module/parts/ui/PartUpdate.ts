import { Component, Input } from '@angular/core';
import type { PartOwner, PartsDAO } from 'core/module/parts/PartsDAO';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';

/**
 * Below the comments, files and so on of a record: loads them when they are opened, and whenever the record was loaded
 * anew, which brings another object. `<part-update part="files" [dao]="cases" [owner]="case" />`
 */
@Component({
  selector: 'part-update',
  imports: [FetchRequest],
  template: `
    @for (one of [owner]; track one) {
      <fetch-request [fnFetch]="fetch" [fnAbort]="abort" [fetchOnLoad]="true" />
    }
  `,
})
export class PartUpdate<T extends PartOwner, Part extends string> {
  @Input({ required: true }) dao!: PartsDAO<T, Part>;
  @Input({ required: true }) owner!: T;
  @Input({ required: true }) part!: Part;
  readonly fetch = (isReload = false) =>
    isReload || this.dao.isWanted(this.owner, this.part) ? this.dao.fetchPart(this.owner, this.part) : undefined;
  readonly abort = () => this.dao.cancelPart(this.owner, this.part);
}
