import { Injectable, inject } from '@angular/core';
import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { ScheduleDAO } from 'core/module/schedule/ScheduleDAO';
import { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { TaskBucket } from 'core/module/task/TaskBucket';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { Tour } from 'core/module/task/tour/Tour';
import { TourBroker, type TourData } from 'core/module/task/tour/TourBroker';
import { TourPlaces } from 'core/module/task/tour/TourPlaces';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import type { TourPointRecord, TourRecord, ToursRecord } from 'core/module/task/tour/TourRecord';
import type { Zone } from 'core/module/zone/Zone';
import { DAO } from 'core/utils/http/DAO';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Log } from 'core/utils/log/Log';
import { ScheduleType } from 'core/utils/timer/ScheduleType';

type Canceller = PromiseLike<unknown>;

@Injectable({ providedIn: 'root' })
export class TourDAO extends DAO {
  private readonly broker = inject(TourBroker);
  private readonly history = inject(TaskHistoryStorage);
  private readonly log = inject(Log);
  private readonly schedules = inject(ScheduleDAO);
  private readonly shifts = inject(ShiftDAO);

  /** The tours of a site whose jobs and checkpoints are mapped already. A site opens also when its tours are broken. */
  mapTours(zone: Zone, { tours }: { tours?: ToursRecord }): TaskBucket {
    try {
      if (!tours) throw new Error('No tours');
      const nextShifts = this.shifts.getNext();
      const places = new TourPlaces(zone, tours, nextShifts);
      const tasks = tours.entries.flatMap((record) => {
        try {
          const tour = this.mapTour(record, zone);
          tour.tourpoints = this.mapTourPoints(tour, record.routepoints ?? [], places);
          tour.cases = this.history.find(tour);
          tour.applyShiftCases(nextShifts);
          return [tour];
        } catch (error) {
          this.log.error('Can not map a tour', error);
          return [];
        }
      });
      return new TaskBucket({ tasks });
    } catch (error) {
      this.log.error('Can not map tours of zone', error);
      return new TaskBucket();
    }
  }

  // What supervisors set up, without the points.

  list(): Promise<Tour[]> {
    return this.makeCancellable(this.broker, 'list', (records) => records.map((record) => this.mapTour(record)));
  }

  listAbort(): void {
    this.cancel('list');
  }

  get({ id }: Tour): Promise<Tour> {
    return this.makeCancellable(this.broker, 'get', (record) => this.mapTour(record), id);
  }

  getAbort(): void {
    this.cancel('get');
  }

  create(tour: Tour, canceller?: Canceller): Promise<HTTPResponse<{ createId: number }>> {
    return this.broker.create(dataOf(tour), canceller);
  }

  edit(tour: Tour, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.broker.edit(tour.id, dataOf(tour), canceller);
  }

  delete({ id }: Tour, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.broker.delete(id, canceller);
  }

  addZone({ id }: Tour, zone: Place, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.broker.addZone(id, zone.id, canceller);
  }

  deleteZone({ id }: Tour, zone: Place, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.broker.deleteZone(id, zone.id, canceller);
  }

  /** Without a site the tour belongs to those that the record names. */
  mapTour(record: TourRecord, zone?: Zone): Tour {
    const { id, name, description, amountTourPoints, timestamp } = record;
    const [min, max] = [secondsOf(record.minDuration), secondsOf(record.maxDuration)];
    return new Tour({
      id,
      name,
      description,
      amountTourPoints,
      scheduleRules: record.scheduleRules?.map((rule) => new ScheduleRule(rule)),
      ...(timestamp && { timestamp }),
      requiredFlexibleOrder: record.make_flexible_order_required,
      scheduleType: ScheduleType.ZONE,
      schedule: this.schedules.mapOccurrences({ id }, record.occurrences),
      assignment: { zones: zone?.id === undefined ? (record.parents ?? []) : [zone], checkpoints: [] },
      targetTime: {
        // The server sends the flags also where there is no time.
        min: min ? { sec: min, forceUser: record.forceMinDuration, informUser: record.informMinDuration } : {},
        max: max ? { sec: max, informUser: record.informMaxDuration } : {},
      },
    });
  }

  private mapTourPoints(tour: Tour, records: TourPointRecord[], places: TourPlaces): TourPoint[] {
    return records.flatMap((record) => {
      const { id, name, description, flexibleOrder = true, directions, scannable } = record;
      const checkpoint = places.checkpoint(scannable?.id);
      if (!checkpoint) {
        this.log.error(`Can not find TourPoint CheckPoint in zone: ${scannable?.id} of tour ${tour.id}`);
        return [];
      }
      const { next, previous } = directions ?? {};
      return new TourPoint({
        id,
        name,
        description,
        flexibleOrder,
        checkpoint,
        tour,
        directions: { next: withoutTags(next), previous: withoutTags(previous) },
      });
    });
  }
}

function dataOf({ name, description, requiredFlexibleOrder, assignment }: Tour): TourData {
  const zoneId = assignment.zones.map(({ id }) => id);
  return { name, description, make_flexible_order_required: requiredFlexibleOrder, zoneId };
}

function secondsOf(minutes: number | string | null | undefined): number | undefined {
  return Number(minutes) * 60 || undefined;
}

function withoutTags(text: string | undefined): string | undefined {
  return text?.replace(/<[^>]*>/g, '');
}
