import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';

/** What is being written to the makers of the app. It waits while the user looks at the fault once more. */
@Injectable({ providedIn: 'root' })
export class FeedbackDraft {
  message = '';

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => (this.message = ''));
  }
}
