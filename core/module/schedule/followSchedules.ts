import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';

/**
 * For whoever lists tasks: calls back when windows have opened or closed, once for all that do so at the same time.
 * Gives the function that ends it.
 */
export function followSchedules(update: () => void): () => void {
  const hooks = service(HookService);
  const { TASK_SCHEDULE_UPDATE, APP_RESUMED } = hooks.HOOK;
  let isPlanned = false;
  let isOver = false;
  const plan = () => {
    if (isPlanned) return;
    isPlanned = true;
    // Not in the turn of the countdowns: a slow phone answers in between.
    setTimeout(() => {
      isPlanned = false;
      if (!isOver) update();
    });
  };
  const registrations = [TASK_SCHEDULE_UPDATE, APP_RESUMED].map((hook) => hooks.register(hook, plan));
  return () => {
    isOver = true;
    for (const deregister of registrations) deregister();
  };
}
