/*
 * Registers two icons and picks one by the task's class: the briefcase for a Job, the arrow for
 * the rest.
 */
import { addIcons } from 'ionicons';
import { briefcaseOutline, navigateOutline } from 'ionicons/icons';
import { Job } from 'core/module/task/job/Job';
import type { Task } from 'core/module/task/Task';

addIcons({ briefcaseOutline, navigateOutline });

export function taskIcon(task: Task): string {
  return task instanceof Job ? 'briefcase-outline' : 'navigate-outline';
}
