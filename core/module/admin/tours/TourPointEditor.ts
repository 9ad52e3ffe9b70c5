import { Injectable, inject } from '@angular/core';
import { nothingIfUnknown } from 'core/module/admin/AdminActions';
import { CheckPoint, type Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import * as _ from 'core/utils/_';
import type { Position } from 'core/utils/geolocation/Position';

type Canceller = PromiseLike<unknown>;

/** Sends tour points to the server. What has arrived stands in them, so that another try sends only the rest. */
@Injectable({ providedIn: 'root' })
export class TourPointEditor {
  private readonly checkpoints = inject(CheckPointDAO);
  private readonly points = inject(TourPointDAO);
  private readonly scannables = inject(ScannableDAO);

  /** A tag that is no checkpoint yet becomes one together with its tour point, also a key's or somebody's card. */
  async checkPointOf(tagId: string, parent: Place | undefined, canceller?: Canceller): Promise<CheckPoint> {
    const found = await this.scannables.get(tagId, canceller).catch(nothingIfUnknown);
    return found instanceof CheckPoint ? found : new Tag({ classifier: tagId, parent });
  }

  /** A checkpoint that the server does not know yet is called like its tour point. */
  async create(point: TourPoint, canceller?: Canceller): Promise<void> {
    const { checkpoint, name } = point;
    if (checkpoint && !checkpoint.id) {
      checkpoint.name = name;
      checkpoint.id = (await this.checkpoints.register(checkpoint, canceller)).createId;
    }
    await this.points.create(point, canceller);
  }

  /** The place is that of a geofence, with its radius as accuracy. */
  async change(point: TourPoint, draft: TourPoint, place?: Position, canceller?: Canceller): Promise<void> {
    await this.points.edit(draft, canceller);
    Object.assign(point, _.pick(draft, ['name', 'description', 'flexibleOrder', 'directions']));

    const { checkpoint } = point;
    if (!place || !(checkpoint instanceof CircularGeoFence)) return;
    const circle = circleAt(place);
    await this.checkpoints.changeLocation(new CircularGeoFence({ id: checkpoint.id, ...circle }), canceller);
    Object.assign(checkpoint, circle);
  }
}

export function circleAt({ latitude, longitude, accuracy }: Position) {
  return { latitude, longitude, radius: accuracy };
}
