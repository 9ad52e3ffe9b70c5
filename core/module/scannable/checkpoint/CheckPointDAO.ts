import { Injectable, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointBroker } from 'core/module/scannable/checkpoint/CheckPointBroker';
import { CheckPointSessionStorage, type LastScanned } from 'core/module/scannable/checkpoint/CheckPointSessionStorage';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { mapScannable } from 'core/module/scannable/mapScannable';
import type { Scannable } from 'core/module/scannable/Scannable';
import { ScannableBroker } from 'core/module/scannable/ScannableBroker';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { objectsOf } from 'core/module/zone/objectsOf';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

type Canceller = PromiseLike<unknown>;

/** What proves that a guard was there. */
@Injectable({ providedIn: 'root' })
export class CheckPointDAO extends DAO {
  private readonly broker = inject(CheckPointBroker);
  private readonly hooks = inject(HookService);
  private readonly scannables = inject(ScannableBroker);
  private readonly session = inject(CheckPointSessionStorage);

  map(record: ScannableRecord): CheckPoint | undefined {
    const scannable = mapScannable(record);
    return scannable instanceof CheckPoint ? scannable : undefined;
  }

  mapCheckPointsOfZone({ checkpoints }: { checkpoints?: ScannableRecord[] }, zone: Zone): CheckPoint[] {
    return _.removeNil((checkpoints ?? []).map((record) => this.map({ ...record, parent: zone })));
  }

  /** Through the queue, so that it also works without a connection. One that was read earlier keeps its time. */
  async scan(scannable: Scannable, readAt?: number): Promise<RequestTicket> {
    this.prepare(scannable);
    return this.broker.scan({ ...scanOf(scannable), firstTryTimestamp: readAt });
  }

  /** Sent at once, with the time when it was read. */
  async scanNow(scannable: Scannable, readAt: number, canceller: Canceller): Promise<HTTPResponse<unknown>> {
    this.prepare(scannable);
    return this.broker.scanNow({ ...scanOf(scannable), firstTryTimestamp: readAt }, canceller);
  }

  /** The server's own record; rejects when it knows none. */
  async getScannableByTagId(tagId: string, canceller?: Canceller): Promise<ScannableRecord> {
    const record = await this.scannables.get(tagId, canceller);
    return record && record !== '0' ? record : Promise.reject();
  }

  /** Only tags. */
  async listByZoneId(zoneId: number | undefined, canceller?: Canceller): Promise<Tag[]> {
    const records = await this.broker.listForZone(zoneId, canceller);
    const checkpoints = records.map((record) => this.map({ ...record, parent: undefined }));
    return checkpoints.filter((checkpoint): checkpoint is Tag => checkpoint instanceof Tag);
  }

  register(checkpoint: CheckPoint, canceller?: Canceller): Promise<{ createId: number }> {
    const { classifier: tagId, name, description, parent } = checkpoint;
    const circle = checkpoint instanceof CircularGeoFence ? circleOf(checkpoint) : undefined;
    return this.broker.register({ zoneId: parent?.id, tagId, name, description, ...circle }, canceller);
  }

  /** Gives the checkpoint a new tag. */
  async swap(checkpoint: CheckPoint, tagId: string, canceller?: Canceller): Promise<void> {
    await this.broker.swap(checkpoint.id, tagId, canceller);
    checkpoint.markedForReplacement = undefined;
  }

  changeLocation(geofence: CircularGeoFence, canceller?: Canceller): Promise<HTTPResponse<unknown>> {
    return this.broker.changeLocation(geofence.id, circleOf(geofence), canceller);
  }

  markForReplacement(checkpoint: CheckPoint, remarks?: string): Promise<RequestTicket> {
    this.keepMark(checkpoint, { created: _.isoDate(), remarks });
    return this.broker.markForReplacement(checkpoint.id, remarks);
  }

  markAsWorking(checkpoint: CheckPoint): Promise<RequestTicket> {
    this.keepMark(checkpoint);
    return this.broker.markAsWorking(checkpoint.id, isHeard(checkpoint));
  }

  /** On this phone, wherever the checkpoint is shown. Without a mark it is there again. */
  keepMark(checkpoint: CheckPoint, mark?: CheckPoint['markedForReplacement']): void {
    checkpoint.markedForReplacement = mark;
    for (const one of objectsOf(checkpoint)) {
      one.markedForReplacement = mark;
      void service(CURRENT_ZONE).update(one, true);
    }
  }

  getLastScanned(): LastScanned | undefined {
    return this.session.get();
  }

  /** Whoever fills in where something happened hears of it first. */
  setLastScanned(checkpoint: Scannable): Promise<void> {
    this.hooks.execute(this.hooks.HOOK.CHECKPOINT_SCAN, checkpoint);
    const { id, name, classifier } = checkpoint;
    return this.session.set({ id, name, classifier });
  }

  unsetLastScanned(): Promise<void> {
    return this.session.unset();
  }

  /** A scan proves that the checkpoint is there again. One that is known only by its tag tells the app nothing. */
  private prepare(scannable: Scannable): void {
    if (scannable instanceof CheckPoint && isMarked(scannable)) void this.markAsWorking(scannable);
    if (scannable.name) void this.setLastScanned(scannable);
  }
}

function scanOf(scannable: Scannable) {
  const { classifier: identifier, name } = scannable;
  return {
    identifier,
    name,
    attachLocation: scannable instanceof CheckPoint ? scannable.trackLocation : undefined,
    isAutomated: isHeard(scannable),
  };
}

/** Beacons, and tags of other sites, were loaded apart from the site: they may not know of it. */
function isMarked(checkpoint: CheckPoint): boolean {
  return [checkpoint, ...objectsOf(checkpoint)].some(({ markedForReplacement }) => !!markedForReplacement);
}

/** The phone hears beacons by itself: no sign of life of whoever carries it. */
function isHeard(scannable: Scannable): true | undefined {
  return scannable instanceof Beacon || undefined;
}

function circleOf({ latitude, longitude, radius }: CircularGeoFence) {
  return { latitude, longitude, radius };
}
