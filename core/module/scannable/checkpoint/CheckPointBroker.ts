/*
 * Builds the requests about checkpoints: scans, lists, registration, changes and reports of
 * missing ones. Scans and reports have a queued form that returns a ticket and works offline; the
 * other calls go out directly and can be given a canceller. `callOf` gives both kinds of scan the
 * same content, and `mark` does so for both reports.
 */
import { Injectable } from '@angular/core';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import { Broker } from 'core/utils/http/Broker';
import type { RequestDescription } from 'core/utils/http/HTTPReqOptions';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { resultOf } from 'core/utils/http/resultOf';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Canceller = PromiseLike<unknown>;

/**
 * Only `identifier` goes into the body; the other fields steer the request or describe it.
 */
interface Scan {
  identifier: string | undefined;
  name?: string;
  attachLocation?: boolean;
  isAutomated?: boolean;
  /** When it was scanned, in ms since 1970; otherwise now. */
  firstTryTimestamp?: number;
}

interface Circle {
  latitude?: number;
  longitude?: number;
  radius?: number;
}

export interface NewCheckPoint extends Circle {
  zoneId: number | undefined;
  tagId: string | undefined;
  name?: string;
  description?: string;
}

@Injectable({ providedIn: 'root' })
export class CheckPointBroker extends Broker {
  /** Through the queue, as from a scanner. */
  scan(scan: Scan): Promise<RequestTicket> {
    return this.httpPost('checkpointcases', { ...callOf(scan), offline: true, matter: null });
  }

  /**
   * Same body as `scan`, but without `offline`: the caller gets the server's response instead of a
   * ticket and can cancel.
   */
  scanNow(scan: Scan, canceller: Canceller): Promise<HTTPResponse<unknown>> {
    return this.httpPost('checkpointcases', { ...callOf(scan), canceller });
  }

  listForZone(zoneId: number | undefined, canceller?: Canceller): Promise<ScannableRecord[]> {
    return this.httpGet('checkpoints?zoneId={zoneId}', { ids: { zoneId }, canceller });
  }

  /**
   * The site is sent under two names: zoneId 11 becomes `parent: 11` and `zoneId: 11`. A missing
   * description is sent as an empty text.
   */
  async register(
    { zoneId, description = '', ...checkpoint }: NewCheckPoint,
    canceller?: Canceller,
  ): Promise<{ createId: number }> {
    const data = { parent: zoneId, zoneId, ...checkpoint, description };
    return resultOf(await this.httpPost('checkpoints', { data, canceller }));
  }

  async swap(checkpointId: number | undefined, tagId: string, canceller?: Canceller): Promise<unknown> {
    const call = { ids: { checkpointId }, data: { tagId }, canceller };
    return resultOf(await this.httpPut('checkpoint/{checkpointId}/swap', call));
  }

  /**
   * The circle is sent as a whole, centre and radius together, also when only one of them has
   * changed.
   */
  changeLocation(
    checkPointId: number | undefined,
    data: Circle,
    canceller?: Canceller,
  ): Promise<HTTPResponse<unknown>> {
    return this.httpPut('checkpoint/{checkPointId}', { ids: { checkPointId }, data, canceller });
  }

  /**
   * Has no description, unlike the report that a checkpoint is missing.
   */
  markAsWorking(checkPointId: number | undefined, isAutomated?: boolean): Promise<RequestTicket> {
    return this.mark(checkPointId, { markedForReplacement: false }, null, isAutomated);
  }

  markForReplacement(checkPointId: number | undefined, notes?: string): Promise<RequestTicket> {
    const description = { type: 'CHECKPOINT_REPORTED', details: notes };
    return this.mark(checkPointId, { markedForReplacement: true, notes }, description);
  }

  /**
   * Both reports on one checkpoint carry the same matter, for id 7 `matter('checkpoint', 7)`,
   * which marks them as belonging together. Scans carry null instead.
   */
  private mark(
    checkPointId: number | undefined,
    data: { markedForReplacement: boolean; notes?: string },
    description: RequestDescription | null,
    isAutomated?: boolean,
  ): Promise<RequestTicket> {
    return this.httpPut('checkpoint/{checkPointId}', {
      ids: { checkPointId },
      data,
      offline: true,
      matter: matter('checkpoint', checkPointId),
      description,
      isAutomated,
    });
  }
}

/**
 * `name` serves only the description. `firstTryTimestamp` stays undefined for a scan that happens
 * now.
 */
function callOf({ identifier, name, attachLocation, isAutomated, firstTryTimestamp }: Scan) {
  const description = { type: 'TRACK_SCAN', details: name };
  return { data: { identifier }, attachLocation, isAutomated, firstTryTimestamp, description };
}
