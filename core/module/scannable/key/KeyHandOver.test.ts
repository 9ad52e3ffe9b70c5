/*
 * Checks the order of events in a hand-over. The stubs for DAO and toast, the hook and the `note`
 * callback all write into `happened`, so one array shows what came first: the request, the lists,
 * then toast and hook. `updateKey` does nothing here, so a changed holder on the ring comes from
 * `KeyHandOver` itself.
 */
import { TestBed } from '@angular/core/testing';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { KEY_UPDATED, KeyHandOver, type OnHandOver } from 'core/module/scannable/key/KeyHandOver';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';

const ME = { id: 101, firstName: 'Jonas', lastName: 'Brandt' };
const nowak = { user: { id: 103, date: '2025-03-12T11:00:00' } };

let happened: unknown[];
let ring: KeyRecord;
const note: OnHandOver = (holder, keyIds) => void happened.push(['list', holder.id, keyIds]);
const holders = () => [ring, ...ring.children!].map(({ user }) => user?.id);

beforeEach(() => {
  happened = [];
  // The key is left out of the entry; the other arguments are kept.
  const tell =
    (step: string) =>
    (_key: KeyRecord, ...more: unknown[]) =>
      Promise.resolve(happened.push([step, ...more]));
  const keys = {
    registerKey: tell('take'),
    unRegisterKey: tell('return'),
    transfer: tell('give away'),
    updateKey: vi.fn(),
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: KeyDAO, useValue: keys },
      { provide: UserDAO, useValue: { getCurrent: () => ME } },
      { provide: ToastService, useValue: { confirm: (_request: unknown, text: string) => happened.push(text) } },
    ],
  });
  service(HookService).register(KEY_UPDATED, () => happened.push('updated'));
  const key = (id: number, more?: Partial<KeyRecord>): KeyRecord => ({ id, type: 'key', ...more });
  // With 12 before 7, a sorted list of ids differs from the order on the ring; key 3 belongs to
  // another guard and must stay his.
  ring = { ...key(1), type: 'keyring', children: [key(12), key(7), key(3, nowak)] };
});

it('A ring is taken with the chosen keys, and returned with all that the guard has of it', async () => {
  await service(KeyHandOver).take(ring, [12, 7], [note]);
  expect(ring.user).toMatchObject({ ...ME, date: expect.stringMatching(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d$/) as string });
  expect(holders()).toEqual([101, 101, 101, 103]);
  await service(KeyHandOver).handBack(ring, [note]);
  expect(holders()).toEqual([undefined, undefined, undefined, 103]);
  // Taken keys are reported sorted, [7, 12], returned ones in the order of the ring, [12, 7].
  expect(happened).toEqual([
    ...[['take', [7, 12]], ['list', 101, [7, 12]], 'SYNC_TAKE_KEY', 'updated'],
    ...[['return', [12, 7]], ['list', undefined, [12, 7]], 'SYNC_HAND_OVER_KEY', 'updated'],
  ]);
});

it("What goes to a third person goes through the guard's hands, unless he has it already", async () => {
  const receiver = { name: 'Ohlendorf', signature: 'data:image/png;base64,' };
  await service(KeyHandOver).handToThirdPerson(ring, receiver, []);
  // The ring is free at first, so it is taken before it is given away; no callback was passed, so
  // no 'list' entry appears.
  expect(happened).toEqual([
    ...[['take', []], 'SYNC_TAKE_KEY', 'updated'],
    ...[['give away', receiver, []], 'SYNC_HAND_OVER_KEY', 'updated'],
  ]);
  happened = [];
  // Now he has the ring, so the first event is already the transfer.
  ring.user = ME;
  await service(KeyHandOver).handToThirdPerson(ring, receiver, []);
  expect(happened[0]).toEqual(['give away', receiver, []]);
});
