/*
 * Turns work on beacons into HTTP requests: a cancellable read of the list, and two writes that
 * are marked as offline and resolve with a RequestTicket. BeaconDAO calls it, maps the records and
 * decides whether to wait for the ticket's onSync.
 */
import { Injectable } from '@angular/core';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { ScannableType } from 'core/module/scannable/ScannableType';
import { Broker } from 'core/utils/http/Broker';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

interface NewBeacon {
  zoneId: number | undefined;
  name?: string;
  description?: string;
  /** Its address. */
  mac: string | undefined;
}

@Injectable({ providedIn: 'root' })
export class BeaconBroker extends Broker {
  listForUser(canceller?: PromiseLike<unknown>): Promise<ScannableRecord[]> {
    return this.httpGet(`scannables?type=${ScannableType.BEACON}`, { canceller, attempts: 3 });
  }

  /** Sets a beacon up as a checkpoint. */
  saveBeacon({ zoneId, name = '', description = '', mac }: NewBeacon): Promise<RequestTicket> {
    // The address goes out as tagId, and the zone's id twice, as parent and as zoneId.
    return this.httpPost('checkpoints', {
      data: { parent: zoneId, zoneId, tagId: mac, type: ScannableType.BEACON, isBeacon: true, name, description },
      offline: true,
      matter: null,
      description: { type: 'REGISTER_BEACON', details: name },
    });
  }

  /** Null removes it. */
  editSignalThreshold(beaconId: number | undefined, signalThreshold: number | null): Promise<RequestTicket> {
    // Null stays in the body as a value, so removing a threshold is the same request as changing
    // it.
    return this.httpPut('checkpoint/{beaconId}', {
      ids: { beaconId },
      data: { signalThreshold },
      offline: true,
      matter: matter('checkpoint', beaconId),
      description: { type: 'BEACON_SETTINGS' },
    });
  }
}
