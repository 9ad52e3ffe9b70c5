import { NgZone } from '@angular/core';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { service } from 'core/utils/service';

const LOAD_DELAY_MS = 200;

/** Gives the wait popup time to appear before a screen is built that keeps the phone busy for a moment. */
export function loadDelay(): Promise<void> {
  service(AnimationService).startTransition();
  return service(NgZone).runOutsideAngular(() => new Promise((resolve) => setTimeout(resolve, LOAD_DELAY_MS)));
}
