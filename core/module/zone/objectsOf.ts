import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Tour } from 'core/module/task/tour/Tour';
import { currentZone } from 'core/module/zone/currentZone';

/** One and the same checkpoint, as the current site and its tours hold it: each has its own, with jobs of its own. */
export function objectsOf({ id }: CheckPoint): CheckPoint[] {
  const { checkpoints = [], tours } = currentZone() ?? {};
  const points = ((tours?.tasks ?? []) as Tour[]).flatMap(({ tourpoints }) => tourpoints);
  const held = [...checkpoints, ...points.map(({ checkpoint }) => checkpoint)];
  return [...new Set(held)].filter((one): one is CheckPoint => one !== undefined && one.id === id);
}
