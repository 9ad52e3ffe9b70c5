import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { currentZone } from 'core/module/zone/currentZone';

/**
 * One and the same checkpoint, as the current site, its tours and its walks hold it: each has its own, with jobs of its
 * own. A walk can be resumed when its tour has left the site.
 */
export function objectsOf({ id }: CheckPoint): CheckPoint[] {
  const { checkpoints = [], tours, _cases } = currentZone() ?? {};
  const walks = [...(tours?.cases ?? []), _cases?.['tourcase']] as (TourCase | undefined)[];
  const points = [
    ...((tours?.tasks ?? []) as Tour[]).flatMap(({ tourpoints }) => tourpoints),
    ...walks.flatMap((walk) => walk?.tourPointCases ?? []).map(({ tourPoint }) => tourPoint),
  ];
  const held = [...checkpoints, ...points.map((point) => point?.checkpoint)];
  return [...new Set(held)].filter((one): one is CheckPoint => one !== undefined && one.id === id);
}
