/*
 * Records visits and builds tour point cases, both fresh ones for a new walk and those the server
 * sends. A visit changes the walk first, then goes to the proxy, which sends and stores it. For a
 * record whose tour point is missing from the tour, a substitute is built from the record itself.
 */
import { Injectable, inject } from '@angular/core';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourPointCaseRecord } from 'core/module/task/tour/TourCaseBroker';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourPointCaseProxy } from 'core/module/task/tour/TourPointCaseProxy';
import { DAO } from 'core/utils/http/DAO';
import { Log } from 'core/utils/log/Log';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

@Injectable({ providedIn: 'root' })
export class TourPointCaseDAO extends DAO {
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly log = inject(Log);
  private readonly proxy = inject(TourPointCaseProxy);

  /** Counts on this phone at once and for good. Resolves when the server is sure to hear of it. */
  async markCaseAsVisited(tourCase: TourCase, tourPointCase: TourPointCase): Promise<RequestTicket> {
    // Has to come before the proxy, which reads the time of the visit and stores both cases as
    // they are then.
    tourCase.setAsVisited(tourPointCase);
    const request = this.proxy.markCaseAsVisited(tourCase, tourPointCase);
    const checkpoint = tourPointCase.tourPoint?.checkpoint;
    // Not awaited, so the caller waits for the request alone.
    if (checkpoint) void this.checkpoints.setLastScanned(checkpoint);
    return request;
  }

  mapNewCase(tourPoint: TourPoint): TourPointCase {
    return new TourPointCase({ tourPoint });
  }

  mapExistingCase(record: TourPointCaseRecord, tour: Tour): TourPointCase {
    // `scannable` is dropped here, since the case reaches its checkpoint through the tour point.
    // The record's own `tourPoint` is still in `fields` and is replaced below by the model.
    const { created, scannable: _, ...fields } = record;
    const tourPoint = tour.tourpoints.find(({ id }) => id === record.tourPoint.id) ?? this.replace(record, tour);
    return new TourPointCase({ ...fields, tourPoint, editTimestamp: created });
  }

  /** What a walk tells of a tour point that is no longer there. */
  mapTourPoint(record: TourPointCaseRecord, tour: Tour): TourPoint {
    // The id of the record is that of the case, so it is overwritten: a record with id 90 and tour
    // point 4 gives a point with id 4.
    const { tourPoint, scannable, ...fields } = record;
    const checkpoint = scannable && this.checkpoints.map(scannable);
    return new TourPoint({ ...fields, id: tourPoint.id, tour, checkpoint });
  }

  private replace(record: TourPointCaseRecord, tour: Tour): TourPoint {
    this.log.warn(`Mapping TourPoint by tpcase (tpId:${record.tourPoint.id}, tpcId: ${record.id}`);
    return this.mapTourPoint(record, tour);
  }
}
