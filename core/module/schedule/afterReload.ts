import { NgZone } from '@angular/core';
import { service } from 'core/utils/service';
import { TimerService } from 'core/utils/timer/TimerService';

/** By then everything that was stored with a task stands in its place. */
const RESTORED_MS = 100;

interface Restored {
  initTimer(): void;
}

let restored: Restored[] = [];

/** Arms the windows of stored tasks again: all in one go, for a site may have a thousand. */
export function afterReload(task: Restored): void {
  restored.push(task);
  if (restored.length > 1) return;
  service(NgZone).runOutsideAngular(() => {
    setTimeout(() => {
      const tasks = restored;
      restored = [];
      service(TimerService).together(() => tasks.forEach((one) => one.initTimer()));
    }, RESTORED_MS);
  });
}
