import { Injectable, inject } from '@angular/core';
import { PositionBroker } from 'core/module/position/PositionBroker';
import type { Position } from 'core/utils/geolocation/Position';
import { DAO } from 'core/utils/http/DAO';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** The track of a guard, for the server. */
@Injectable({ providedIn: 'root' })
export class PositionDAO extends DAO {
  private readonly broker = inject(PositionBroker);

  /** Reaches the server with the time of the fix, also hours later. */
  pushPosition(position: Position): Promise<RequestTicket> {
    const { recordedTimestamp, latitude, longitude, altitude, accuracy, heading, speed } = position;
    return this.broker.pushPosition(recordedTimestamp, { latitude, longitude, altitude, accuracy, heading, speed });
  }
}
