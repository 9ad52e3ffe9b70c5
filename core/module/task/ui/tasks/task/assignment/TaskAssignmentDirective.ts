import { Component, Input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { businessOutline, locationOutline } from 'ionicons/icons';
import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Task } from 'core/module/task/Task';
import * as _ from 'core/utils/_';

addIcons({ businessOutline, locationOutline });

/** Where a task can be done: `<task-assignment [entry]="task" />`. */
@Component({
  selector: 'task-assignment',
  imports: [IonIcon],
  templateUrl: './TaskAssignmentDirective.html',
  styles: ':host { display: contents; }',
})
export class TaskAssignmentDirective {
  @Input({ required: true }) entry!: Pick<Task, 'assignment'>;

  get places(): { icon: string; name?: string; isIn: string }[] {
    const { zones, checkpoints } = this.entry.assignment;
    return [
      ...zones.map((zone) => ({ icon: 'business-outline', name: zone.name, isIn: wayTo(zone) })),
      ...checkpoints.map((one) => ({ icon: 'location-outline', name: one.name, isIn: wayTo(one) })),
    ];
  }
}

/** From the customer down; one without a name is left out. */
function wayTo({ parent }: Place): string {
  return _.removeNil([parent?.parent?.name, parent?.name]).join(' → ');
}
