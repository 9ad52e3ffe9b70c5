import { Injectable, inject } from '@angular/core';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { AccessCard } from 'core/module/scannable/AccessCard';
import type { Scannable } from 'core/module/scannable/Scannable';
import type { User } from 'core/module/user/User';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';

/** Remembers tags and identity cards, so that a developer can scan them without having them at hand. */
@Injectable({ providedIn: 'root' })
export class DebugStorageService {
  private readonly config = inject(Config);
  private readonly storage = inject(DebugStorage);

  /** One that is known already keeps its place. */
  saveTag(scannable?: Scannable): void {
    if (!this.config.stage.dev.enable.tagList || !scannable?.classifier) return;
    const tag = _.pick(scannable, ['$s', 'id', 'name', 'classifier']);
    this.storage.setTags(_.uniqBy([...(this.storage.getTags() ?? []), tag], ({ id }) => id));
  }

  saveAccessCard({ id, username, tagId }: User): void {
    if (tagId) this.saveTag(new AccessCard({ id, name: username, classifier: tagId }));
  }
}
