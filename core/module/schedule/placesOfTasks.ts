import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Task } from 'core/module/task/Task';
import * as _ from 'core/utils/_';

interface TreeNode {
  type?: string;
  id?: number;
  name?: string;
}

/** From one node to the one that holds it in its list of children. */
const STEPS_UP = 2;

/** By the id of a task, the sites and checkpoints under which it stands. */
export function placesOfTasks(tree: unknown): Map<number | undefined, Task['assignment']> {
  const places = new Map<number | undefined, Task['assignment']>();
  const isTask = (value: unknown) => (value as TreeNode | null | undefined)?.type === 'task';
  const nodeAt = (path: string[]) => (_.get({ tree }, ['tree', ...path]) ?? {}) as TreeNode;

  for (const { value, path } of _.searchTree(tree, isTask)) {
    const { type, id, name } = nodeAt(path.slice(0, -STEPS_UP));
    const parent = path.length < 2 * STEPS_UP ? {} : nodeAt(path.slice(0, -2 * STEPS_UP));
    const place: Place = { id, name, parent: { id: parent.id, name: parent.name } };
    const { id: taskId } = value as TreeNode;
    const assignment = places.get(taskId) ?? { zones: [], checkpoints: [] };
    places.set(taskId, assignment);
    (type === 'zone' ? assignment.zones : assignment.checkpoints).push(place);
  }
  return places;
}
