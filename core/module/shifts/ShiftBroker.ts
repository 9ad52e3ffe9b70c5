/*
 * Sends the HTTP calls about shifts and swap requests, and describes the records that come back.
 * The methods keep no state: each fills the ids into a path, hands on an optional canceller and
 * returns what the server replies, which ShiftDAO and ShiftCaseMapper turn into models. Calls that
 * create something are unwrapped to the new id, whereas deleting or answering a swap gives the
 * response as it is.
 */
import { Injectable } from '@angular/core';
import type { RawStatus } from 'core/module/status/StatusMapper';
import type { User } from 'core/module/user/User';
import { Broker } from 'core/utils/http/Broker';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import type { EntityReply } from 'core/utils/http/ResultResolverService';
import { resultOf } from 'core/utils/http/resultOf';
import type { RouteParameters } from 'core/utils/http/UrlBuilder';

/**
 * A shift on one day. `id` and `notes` belong to that day; those of the shift behind it come under
 * `entities.shift`, while its name, groups and number of workers lie directly on the record.
 * ShiftCaseMapper sorts them out.
 */
export interface ShiftCaseRecord {
  id: number;
  name?: string;
  notes?: string;
  /** In UTC, also without an offset. */
  start: string;
  end: string;
  required_workers?: number;
  assigned?: Partial<User>[] | null;
  applications?: { id: number; status?: RawStatus; user?: Partial<User> }[] | null;
  groups?: { id: number; name: string; type: string }[] | null;
  entities?: { shift?: { id: number; notes?: string } };
}

/**
 * The request holds its shift. `ShiftCaseMapper.mapSwap` turns this round: it gives a ShiftCase
 * that carries the request.
 */
export interface SwapRecord {
  id: number;
  reason?: string;
  created?: string;
  status?: RawStatus;
  /** Who gives the shift away. */
  user?: Partial<User>;
  /** Missing when it is offered to everybody. */
  toUser?: Partial<User> | null;
  editor?: Partial<User> | null;
  /**
   * The id is enough, as it is only compared with the current user's to see whether he has
   * applied.
   */
  applications?: { user?: Pick<User, 'id'> }[] | null;
  shiftCase: ShiftCaseRecord;
}

/**
 * Serves tours and jobs alike. ShiftDAO makes a zone of each group, with the customer's name as
 * that of the zone's parent.
 */
export interface ShiftTaskRecord {
  id: number;
  name: string;
  groups: { id: number; name: string; customer: { name: string } }[];
}

type Canceller = PromiseLike<unknown>;
/**
 * The ids of models are optional, so undefined passes the type and is not checked here.
 */
type Id = number | undefined;

interface Created {
  createId: number;
}

@Injectable({ providedIn: 'root' })
export class ShiftBroker extends Broker {
  /**
   * Asks for one page of 50 results and for no further one.
   */
  fetchMyShiftCases(canceller?: Canceller): Promise<EntityReply<ShiftCaseRecord>> {
    return this.httpGet('myshifts?page=1&results=50&withAmount=false', { canceller });
  }

  /**
   * Takes the id of the shift, not that of the shift on one day.
   */
  fetchTours(shiftId: number | undefined, canceller?: Canceller): Promise<ShiftTaskRecord[]> {
    return this.httpGet('shift/{shiftId}/tours', { ids: { shiftId }, canceller });
  }

  fetchJobs(shiftId: number | undefined, canceller?: Canceller): Promise<ShiftTaskRecord[]> {
    return this.httpGet('shift/{shiftId}/jobs', { ids: { shiftId }, canceller });
  }

  /** Those that still need somebody. */
  fetchOpenShifts(canceller?: Canceller): Promise<EntityReply<ShiftCaseRecord>> {
    return this.httpGet('shiftcases/exchange?page=1&results=50&query=&withAmount=true', { canceller });
  }

  /** Everybody who can take a shift, the user too. */
  fetchAvailableUsers(canceller?: Canceller): Promise<Partial<User>[] | null> {
    return this.httpGet('shiftcases/availableUsers', { canceller });
  }

  fetchSwapRequests(canceller?: Canceller): Promise<SwapRecord[]> {
    return this.httpGet('shiftcases/swaps', { canceller });
  }

  /** Without a colleague the shift is offered to everybody. Gives the id of the request. */
  async requestSwap(shiftCaseId: Id, reason: string, userId?: number, canceller?: Canceller): Promise<number> {
    const call = { ids: { shiftCaseId }, data: { reason, userId }, canceller };
    return resultOf(await this.httpPost<Created>('shiftcase/{shiftCaseId}/swap', call)).createId;
  }

  deleteSwap(shiftCaseId: Id, swapId: Id, canceller?: Canceller): Promise<HTTPResponse> {
    return this.httpDelete('shiftcase/{shiftCaseId}/swap/{swapId}', { ids: { shiftCaseId, swapId }, canceller });
  }

  rejectSwap(shiftCaseId: Id, swapId: Id, canceller?: Canceller): Promise<HTTPResponse> {
    return this.answerSwap('reject', { shiftCaseId, swapId }, canceller);
  }

  applyToSwap(shiftCaseId: Id, swapId: Id, canceller?: Canceller): Promise<HTTPResponse> {
    return this.answerSwap('apply', { shiftCaseId, swapId }, canceller);
  }

  acceptSwap(shiftCaseId: Id, swapId: Id, canceller?: Canceller): Promise<HTTPResponse> {
    return this.answerSwap('accept', { shiftCaseId, swapId }, canceller);
  }

  /** Gives the id of the application. */
  async applyForShiftCase(shiftCaseId: Id, canceller?: Canceller): Promise<number> {
    const call = { ids: { shiftCaseId }, data: {}, canceller };
    return resultOf(await this.httpPost<Created>('shiftcase/{shiftCaseId}/applications', call)).createId;
  }

  /**
   * Only `answer` is put into the path here. `{shiftCaseId}` and `{swapId}` stay as placeholders
   * that are filled from `ids`, so its keys must bear exactly these names.
   */
  private answerSwap(answer: string, ids: RouteParameters, canceller?: Canceller): Promise<HTTPResponse> {
    return this.httpPost(`shiftcase/{shiftCaseId}/swap/{swapId}/${answer}`, { ids, data: {}, canceller });
  }
}
