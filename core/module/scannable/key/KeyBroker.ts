import { Injectable } from '@angular/core';
import type { KeyTree } from 'core/module/scannable/key/KeyRecord';
import { Broker } from 'core/utils/http/Broker';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Canceller = PromiseLike<unknown>;

interface HandOver {
  /** Of the key or key ring. */
  id: number;
  name?: string;
  attachLocation?: boolean;
  matter: string;
}

/** Somebody outside of the company. */
export interface Receiver {
  name: string;
  notes?: string;
  /** A picture, as a data address. */
  signature: string;
}

@Injectable({ providedIn: 'root' })
export class KeyBroker extends Broker {
  getKeyTree(canceller?: Canceller): Promise<Partial<KeyTree> | null> {
    return this.httpGet('keys', { canceller });
  }

  /** Of a ring with the chosen ones of its keys; without any it is taken like a key. */
  registerKey({ id, name, ...options }: HandOver, chosenKeyIds: number[]): Promise<RequestTicket> {
    return this.httpPost('keycases', {
      data: chosenKeyIds.length ? { keyRingId: id, keyId: chosenKeyIds.map(String) } : { keyId: id },
      offline: true,
      description: { type: 'SYNC_TAKE_KEY', details: name },
      ...options,
    });
  }

  unRegisterKey({ id, name, ...options }: HandOver): Promise<RequestTicket> {
    const description = { type: 'SYNC_HAND_OVER_KEY', details: name };
    return this.httpPut('keycases', { data: { keyId: id }, offline: true, description, ...options });
  }

  transfer({ id, name: _name, ...options }: HandOver, receiver: Receiver): Promise<RequestTicket> {
    const { name: externalReceiver, notes: closeNotes, signature } = receiver;
    return this.httpPut('keycases', {
      data: { keyId: id, closeNotes, externalReceiver, signature },
      offline: true,
      description: { type: 'SYNC_HAND_OVER_KEY' },
      ...options,
    });
  }

  /** An empty tag id takes the tag off. */
  async editIdentifier(keyId: number, tagId: string, canceller?: Canceller): Promise<true> {
    await this.httpPut('key/{keyId}', { ids: { keyId }, data: { identifier: tagId }, canceller });
    return true;
  }
}
