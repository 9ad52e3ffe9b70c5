import { Injectable, inject } from '@angular/core';
import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { Tour } from 'core/module/task/tour/Tour';
import { TourDAO } from 'core/module/task/tour/TourDAO';
import * as _ from 'core/utils/_';

type Canceller = PromiseLike<unknown>;

/** A tour as a supervisor has filled it in. */
export interface TourDraft extends Pick<Tour, 'name' | 'description' | 'requiredFlexibleOrder'> {
  /** Where it can be walked. */
  zones: Place[];
}

/** Sends tours to the server. What has arrived stands in the tour, so that another try sends only the rest. */
@Injectable({ providedIn: 'root' })
export class TourEditor {
  private readonly tours = inject(TourDAO);

  /** Gives the id of the new tour. */
  async create({ zones, ...fields }: TourDraft, canceller?: Canceller): Promise<number> {
    const tour = new Tour({ ...fields, assignment: { zones, checkpoints: [] } });
    const { data } = await this.tours.create(tour, canceller);
    return data.result.createId;
  }

  async change(tour: Tour, { zones, ...fields }: TourDraft, canceller?: Canceller): Promise<void> {
    const { id, assignment } = tour;
    await this.tours.edit(new Tour({ ...fields, id, assignment: { ...assignment, zones } }), canceller);
    Object.assign(tour, fields);

    const added = without(zones, assignment.zones).map(async (zone) => {
      await this.tours.addZone(tour, zone, canceller);
      assignment.zones.push(zone);
    });
    await Promise.all(added);
    const removed = without(assignment.zones, zones).map(async (zone) => {
      await this.tours.deleteZone(tour, zone, canceller);
      _.pull(assignment.zones, [zone]);
    });
    await Promise.all(removed);
  }
}

export function without(zones: readonly Place[], others: readonly Place[]): Place[] {
  return zones.filter(({ id }) => !others.some((other) => other.id === id));
}
