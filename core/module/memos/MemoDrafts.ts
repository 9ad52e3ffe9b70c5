import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';

/**
 * The comments that are being written, by what they answer: the id of a memo, the hash of a comment. They outlive their
 * form: a scan closes every dialog, and the next memo may take its place.
 */
@Injectable({ providedIn: 'root' })
export class MemoDrafts extends Map<number | string | undefined, string> {
  constructor() {
    super();
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => this.clear());
  }
}
