/*
 * Hands positions to the server as automated requests of low priority that may wait for a
 * connection.
 */
import { Injectable } from '@angular/core';
import { Broker } from 'core/utils/http/Broker';
import { Priority } from 'core/utils/Priority';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

export interface PositionRecord {
  latitude?: number;
  longitude?: number;
  altitude?: number | null;
  accuracy?: number;
  heading?: number | null;
  speed?: number | null;
}

@Injectable({ providedIn: 'root' })
export class PositionBroker extends Broker {
  /**
   * The time is no part of the body: it goes along as `firstTryTimestamp`, so a late delivery
   * still tells when the position was recorded.
   */
  pushPosition(recordedTimestamp: number | undefined, location: PositionRecord): Promise<RequestTicket> {
    return this.httpPost('positions', {
      data: { location },
      offline: true,
      matter: null,
      isAutomated: true,
      firstTryTimestamp: recordedTimestamp,
      priority: Priority.LOW,
      description: { type: 'GPS_ENTRY' },
    });
  }
}
