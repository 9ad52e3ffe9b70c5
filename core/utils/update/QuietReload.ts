import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { ReloadService } from 'core/utils/ReloadService';
import { Time } from 'core/utils/time/Time';
import type { KeyOrText } from 'core/utils/translation/translate';
import { UserPresence } from 'core/utils/update/UserPresence';

/** The app refuses to reload more often. */
const NEXT_TRY_MS = 61_000;
/** Longer than it takes to stop the phone's timers. */
const RELOAD_MS = 5000;

/** Starts the app anew as soon as the login screen is shown and nobody uses it. */
@Injectable({ providedIn: 'root' })
export class QuietReload {
  private readonly animation = inject(AnimationService);
  private readonly hooks = inject(HookService);
  private readonly presence = inject(UserPresence);
  private readonly reloads = inject(ReloadService);
  private readonly time = inject(Time);
  private isPlanned = false;

  plan(message: KeyOrText): void {
    if (this.isPlanned) return;
    this.isPlanned = true;
    this.hooks.register(this.hooks.HOOK.EVERY_SECOND, () => this.reloadIfUnused(message));
  }

  private reloadIfUnused(message: KeyOrText): void {
    if (!this.presence.isLoginUnused() || this.time.tempLock('quiet-reload', NEXT_TRY_MS)) return;
    this.animation.startTransition(); // from now on nobody can log in, neither by hand nor by card
    this.reloads.reload(message);
    setTimeout(() => this.animation.stopTransition(), RELOAD_MS);
  }
}
