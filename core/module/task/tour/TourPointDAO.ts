/*
 * Loads tour points as models and turns them back into the ids and data that `TourPointBroker`
 * sends. It also marks checkpoints as broken or working: `mark` changes the model and what is kept
 * of it on the phone, and only if that succeeds does the request follow. The functions at the end
 * are the one place where models become the server's form.
 */
import { Injectable, inject } from '@angular/core';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import type { Tour } from 'core/module/task/tour/Tour';
import { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointBroker, type TourPointData } from 'core/module/task/tour/TourPointBroker';
import * as _ from 'core/utils/_';
import { DAO } from 'core/utils/http/DAO';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Log } from 'core/utils/log/Log';

type Canceller = PromiseLike<unknown>;

/** The stops of tours, as supervisors set them up, and whether their checkpoints can be scanned. */
@Injectable({ providedIn: 'root' })
export class TourPointDAO extends DAO {
  private readonly broker = inject(TourPointBroker);
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly log = inject(Log);
  private readonly scannables = inject(ScannableDAO);

  /** In the order of the tour. */
  list({ id }: Tour): Promise<TourPoint[]> {
    const map = (records: Awaited<ReturnType<TourPointBroker['list']>>) =>
      records.map(({ scannable, directions, ...record }) => {
        // A deleted checkpoint comes as null or not at all; both become undefined, and the point
        // stays in the list without a checkpoint.
        const checkpoint = scannable ? (this.scannables.map(scannable) as CheckPoint | undefined) : undefined;
        // `dataOf` reads `directions.next` without a check, so null from the server must become an
        // empty object.
        return new TourPoint({ ...record, checkpoint, directions: directions ?? {} });
      });
    return this.makeCancellable(this.broker, 'list', map, id);
  }

  /**
   * Uses the same name as `list` does for its request; the two have to stay equal.
   */
  listAbort(): void {
    this.cancel('list');
  }

  create(tourPoint: TourPoint, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    const { tour, checkpoint } = tourPoint;
    return this.broker.create({ ...dataOf(tourPoint), tourId: tour?.id, checkpointId: checkpoint?.id }, canceller);
  }

  edit(tourPoint: TourPoint, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.broker.edit(idsOf(tourPoint), dataOf(tourPoint), canceller);
  }

  delete(tourPoint: TourPoint, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.broker.delete(idsOf(tourPoint), canceller);
  }

  /**
   * The ids go out in the order of the array, which therefore has to hold all points of the tour
   * and not just those that moved.
   */
  reorder({ id }: Tour, tourPoints: readonly TourPoint[], canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    const ids = tourPoints.map((tourPoint) => tourPoint.id);
    return this.broker.reorder(id, ids, canceller);
  }

  /** A scan has proved it. */
  async markAsWorking(tourPoint: TourPoint): Promise<void> {
    // Without a second argument `mark` sets `markedForReplacement` to undefined, which takes an
    // earlier mark away.
    if (this.mark(tourPoint)) await this.broker.markAsWorking(markedPoint(tourPoint));
  }

  async markForReplacement(tourPoint: TourPoint, remarks?: string): Promise<void> {
    const isMarked = this.mark(tourPoint, { created: _.isoDate(), remarks });
    if (isMarked) await this.broker.markForReplacement(markedPoint(tourPoint), remarks);
  }

  /** False when the server cannot be told. */
  private mark({ id, checkpoint, tour }: TourPoint, mark?: CheckPoint['markedForReplacement']): boolean {
    // The model changes even when the tour has no id. Keeping the mark and sending it both need
    // that id, so they are skipped together and the caller sees false.
    if (checkpoint) checkpoint.markedForReplacement = mark;
    if (tour?.id === undefined) {
      this.log.error(`Tourpoint tour not set: ${id}`);
      return false;
    }
    if (checkpoint) this.checkpoints.keepMark(checkpoint, mark);
    return true;
  }
}

function idsOf({ id: tpId, tour }: TourPoint) {
  return { tourId: tour?.id, tpId };
}

function markedPoint(tourPoint: TourPoint) {
  return { ...idsOf(tourPoint), checkpointId: tourPoint.checkpoint?.id };
}

/**
 * The model says `previous` where the server expects `prev`: next "left" and previous "stairs" go
 * out as next "left" and prev "stairs". The tour, the checkpoint and the id are left out, as an
 * edit does not send them in its data.
 */
function dataOf({ name, description, flexibleOrder, directions }: TourPoint): TourPointData {
  return { name, description, flexibleOrder, directions: { next: directions.next, prev: directions.previous } };
}
