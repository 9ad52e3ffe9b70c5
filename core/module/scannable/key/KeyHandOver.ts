/*
 * Carries out the taking, returning and passing on of keys. A step sets the holder on the record,
 * starts the request through `KeyDAO`, spreads the holder to the ring's keys and the other lists,
 * calls the callbacks, and only then waits for the ticket, which toast, vibration and hook follow.
 * `take` and `release` share this order; a hand-over to a third person chains the two.
 */
import { Injectable, inject } from '@angular/core';
import type { Receiver } from 'core/module/scannable/key/KeyBroker';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyHolder, KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { UserDAO } from 'core/module/user/UserDAO';
import * as _ from 'core/utils/_';
import { HookService } from 'core/utils/HookService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';

/** The hook that tells whoever lists keys. */
export const KEY_UPDATED = 'key_updated';

/** Hears of the new holder, and which keys of the ring went along. */
export type OnHandOver = (holder: KeyHolder, keyIds: number[]) => void;

/** From hand to hand. The phone knows of it at once, the server when there is a connection. */
@Injectable({ providedIn: 'root' })
export class KeyHandOver {
  private readonly hooks = inject(HookService);
  private readonly keys = inject(KeyDAO);
  private readonly toasts = inject(ToastService);
  private readonly users = inject(UserDAO);
  private readonly vibration = inject(VibrationService);

  /** A ring is taken with the chosen ones of its keys. */
  async take(key: KeyRecord, chosenKeyIds: number[], callbacks: OnHandOver[] = []): Promise<void> {
    const { id, firstName, lastName } = this.users.getCurrent()!;
    const holder = { id, firstName, lastName, date: _.dateISOString(new Date()) };
    // Sorted as a copy, so the caller's array keeps its order; [12, 7] becomes [7, 12].
    const ids = [...chosenKeyIds].sort((a, b) => a - b);
    // Must be set before `registerKey`, which reads the holder from the record.
    key.user = holder;
    const request = this.keys.registerKey(key, ids);
    this.give(key, ids, holder);
    for (const callback of callbacks) callback(holder, ids);
    this.confirm(await request, 'SYNC_TAKE_KEY');
  }

  handBack(key: KeyRecord, callbacks?: OnHandOver[]): Promise<void> {
    return this.release(key, (released) => this.keys.unRegisterKey(key, released), callbacks);
  }

  /** What is not the user's own yet goes through his hands. */
  async handToThirdPerson(
    key: KeyRecord,
    receiver: Receiver,
    chosenKeyIds: number[],
    callbacks?: OnHandOver[],
  ): Promise<void> {
    // A free key has no holder id and is taken too. If he has it already, `chosenKeyIds` goes
    // unused: `release` finds the keys by their holder.
    if (key.user?.id !== this.users.getCurrent()?.id) await this.take(key, chosenKeyIds, callbacks);
    await this.release(key, (released) => this.keys.transfer(key, receiver, released), callbacks);
  }

  private async release(
    key: KeyRecord,
    tell: (releasedKeyIds: number[]) => Promise<RequestTicket>,
    callbacks: OnHandOver[] = [],
  ): Promise<void> {
    const userId = this.users.getCurrent()?.id;
    // Read before `give` empties the holders, after which they would no longer match. Keys that
    // others have stay with them.
    const released = (key.children ?? []).filter(({ user }) => user?.id === userId).map(({ id }) => id);
    const nobody: KeyHolder = {};
    key.user = nobody;
    const request = tell(released);
    this.give(key, released, nobody);
    for (const callback of callbacks) callback(nobody, released);
    this.confirm(await request, 'SYNC_HAND_OVER_KEY');
  }

  private give(key: KeyRecord, keyIds: number[], user: KeyHolder): void {
    const onRing = (key.children ?? []).filter(({ id }) => keyIds.includes(id));
    const given = [key, ...onRing];
    for (const one of given) one.user = user;
    // Passed without `identifier`, so that `updateKey` leaves the tags as they are.
    this.keys.updateKey(...given.map(({ id }) => ({ id, user })));
  }

  private confirm(request: RequestTicket, what: KeyOrText): void {
    this.toasts.confirm(request, what);
    this.vibration.short();
    // Comes last, when the records already show the new holder.
    this.hooks.execute(KEY_UPDATED);
  }
}
