import { Injectable, inject } from '@angular/core';
import { KeyBroker, type Receiver } from 'core/module/scannable/key/KeyBroker';
import type { KeyHolder, KeyRecord, KeyTree } from 'core/module/scannable/key/KeyRecord';
import { KeySessionStorage } from 'core/module/scannable/key/KeySessionStorage';
import { keysIn, nameParents, placeKeys, trackLocation } from 'core/module/scannable/key/keyTree';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { DAO } from 'core/utils/http/DAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { service } from 'core/utils/service';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { LOG } from 'core/utils/tokens/LOG';

type Canceller = PromiseLike<unknown>;

/**
 * The keys of the branch and of the sites, and who has them. A key stands in several lists; whoever changes one of them
 * changes all with `updateKey`.
 */
@Injectable({ providedIn: 'root' })
export class KeyDAO extends DAO {
  private readonly broker = inject(KeyBroker);
  private readonly session = inject(KeySessionStorage);
  private readonly unsent = inject(UnsentChanges);

  /** The keys of the user's branch: those on the phone, if there are any, or what the server knows. */
  async getKeyTree(reload = false, canceller?: Canceller): Promise<KeyTree | undefined> {
    const known = this.session.getKeys();
    if (known && !reload) return known;
    let isKnown = true;
    const load = () => this.broker.getKeyTree(canceller);
    await this.loadLatest('keys', load, (reply) => {
      isKnown = !!reply?.client;
      if (reply?.client) void this.session.setKeys(this.complete(reply.client, reply.keys ?? []));
    });
    return isKnown ? this.session.getKeys() : undefined;
  }

  getKeyTreeForZone(zoneId: number): KeyTree | undefined {
    return this.session.getZoneKeys(zoneId);
  }

  /** Keeps the keys of a site that was just loaded, so that their tags are known without a connection. */
  mapKeysOfZone({ id, name, keys, caseLocationTrack }: Zone): void {
    if (!keys) return;
    for (const key of keys) {
      nameTransferable(key);
      if (caseLocationTrack.key) trackLocation(key);
      this.putBackHandOvers(key);
    }
    const client = { id: id!, type: 'building', name, children: keys };
    nameParents(client);
    void this.session.setZoneKeys(id!, { keys, client });
  }

  /** Among the keys that this phone knows, first those of the branch. */
  findKeyByTagId(tagId: string): KeyRecord | undefined {
    return this.stored().find(({ identifier }) => identifier === tagId);
  }

  /** Writes the holder, and the tag if the record has that field, wherever the key stands. Takes several at once. */
  updateKey(...changed: Pick<KeyRecord, 'id' | 'user' | 'identifier'>[]): void {
    const changes = new Map(changed.map((one) => [one.id, one]));
    for (const key of this.stored()) {
      const change = changes.get(key.id);
      if (!change) continue;
      key.user = change.user;
      if ('identifier' in change) key.identifier = change.identifier;
    }
    void this.session.updateKeys();
  }

  /** Tells the server that the key's `user` has taken it, a ring together with the chosen ones of its keys. */
  registerKey(key: KeyRecord, chosenKeyIds: number[]): Promise<RequestTicket> {
    return this.keep(key, chosenKeyIds, this.broker.registerKey(this.handOver(key), chosenKeyIds));
  }

  /** Back to its place; a ring with those of its keys that he had. */
  unRegisterKey(key: KeyRecord, releasedKeyIds: number[]): Promise<RequestTicket> {
    return this.keep(key, releasedKeyIds, this.broker.unRegisterKey(this.handOver(key)));
  }

  /** To somebody outside of the company. */
  transfer(key: KeyRecord, receiver: Receiver, releasedKeyIds: number[]): Promise<RequestTicket> {
    return this.keep(key, releasedKeyIds, this.broker.transfer(this.handOver(key), receiver));
  }

  editIdentifier({ id }: KeyRecord, tagId: string, canceller?: Canceller): Promise<true> {
    return this.broker.editIdentifier(id, tagId, canceller);
  }

  removeIdentifier({ id }: KeyRecord, canceller?: Canceller): Promise<true> {
    return this.broker.editIdentifier(id, '', canceller);
  }

  /** Whoever gets a key from the server hears nothing yet of the hand-overs that wait in the queue. */
  putBackHandOvers(key: KeyRecord): void {
    for (const one of [key, ...(key.children ?? [])]) this.unsent.putBack(matter('key', one.id), one);
  }

  private stored(): KeyRecord[] {
    const trees = [this.session.getKeys(), ...Object.values(this.session.getZoneKeys() ?? {})];
    return _.removeNil(trees).flatMap((tree) => [...keysIn(tree)]);
  }

  /** What stands above the branch is of no use to its guards. */
  private complete(root: NonNullable<KeyTree['client']>, keys: KeyRecord[]): KeyTree {
    for (const key of keys) {
      nameTransferable(key);
      this.putBackHandOvers(key);
    }
    const records = new Map(keys.flatMap((key) => [...(key.children ?? []), key]).map((key) => [key.id, key]));
    const missing = placeKeys(root, records);
    if (missing.length) service(LOG).warn('Malformed structure: keys could not be found in key array', missing);
    const client = root.children?.[0] ?? root;
    nameParents(client);
    return { client, keys };
  }

  /** All hand-overs keep one order: which ring a key hangs on may become known only later. */
  private handOver({ id, name, trackLocation: attachLocation }: KeyRecord) {
    return { id, name, attachLocation, matter: 'keys' };
  }

  /** The new holder stays, whatever is loaded until the server knows of him. */
  private async keep(
    { id, user }: KeyRecord,
    others: number[],
    request: Promise<RequestTicket>,
  ): Promise<RequestTicket> {
    const holder: { user?: KeyHolder } = { user };
    const [ticket] = await Promise.all(
      [id, ...others].map((one) => this.unsent.keep(matter('key', one), holder, request)),
    );
    return ticket;
  }
}

/** The server's name is emptied, not deleted: a record with a deleted field is several times as slow ever after. */
function nameTransferable(key: KeyRecord): void {
  if (key.deliverable_to_everyone === undefined) return; // It has its name already.
  key.transferable = key.deliverable_to_everyone;
  key.deliverable_to_everyone = undefined;
}
