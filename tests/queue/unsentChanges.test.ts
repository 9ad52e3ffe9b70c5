// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { DAO } from 'core/utils/http/DAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { service } from 'core/utils/service';
import { Session } from 'core/utils/storage/session/Session';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TestPhone } from 'tests/queue/TestPhone';

interface Key {
  id: number;
  holder?: string;
}

/** Keys of a server that tells what the test wants. */
class KeyDAO extends DAO {
  stored: Key[] = [];

  take(id: number, holder?: string): Promise<RequestTicket> {
    return service(UnsentChanges).keep(`key ${id}`, { holder }, phone.app.report(`key ${id}`));
  }

  async fetch(answer: Key[] | Promise<Key[]>): Promise<Key[]> {
    const load = () => Promise.resolve(answer);
    await this.loadLatest('keys', load, (keys) => {
      this.stored = keys.map((key) => service(UnsentChanges).putBack(`key ${key.id}`, { ...key }));
    });
    return this.stored;
  }
}

const AS_BEFORE = [{ id: 1 }, { id: 2, holder: 'Nowak' }];
const TAKEN_AND_RETURNED = [{ id: 1, holder: 'Brandt' }, { id: 2 }];

let server: DevServer;
let phone: TestPhone;
let keys: KeyDAO;
const arrived = () => vi.waitFor(() => expect(server.company.incidents).toHaveLength(2), { timeout: 60_000 });

beforeEach(async () => {
  server = await createServer();
  server.company.incidents.length = 0;
  phone = new TestPhone(`${await server.listen()}/api/`);
  await phone.app.logIn('guard');
  keys = new KeyDAO();
});

afterEach(async () => {
  phone.close();
  await server.close();
});

it('What a guard has done stays done, whatever is loaded, until the server has it', async () => {
  phone.isOnline = false;
  await keys.take(1, 'Brandt');
  await keys.take(2, undefined);
  expect(await keys.fetch(AS_BEFORE)).toEqual(TAKEN_AND_RETURNED);

  await vi.waitFor(async () => expect(await service(SessionSerializer).load()).toHaveProperty('unsent[1].ticket'));
  phone.restart();
  Object.assign(service(Session).get(), await service(SessionSerializer).load());
  expect(await keys.fetch(AS_BEFORE)).toEqual(TAKEN_AND_RETURNED);

  // The server has answered before it heard of the keys, and the answer comes after that.
  let answer!: (keys: Key[]) => void;
  const late = keys.fetch(new Promise<Key[]>((resolve) => (answer = resolve)));
  phone.isOnline = true;
  await arrived();
  answer(AS_BEFORE);
  expect(await late).toEqual(TAKEN_AND_RETURNED);

  // From now on it knows better.
  await vi.waitFor(async () => expect(await keys.fetch(AS_BEFORE)).toEqual(AS_BEFORE));
});

it('A new comment stays in its list, once; one that could not be queued does not', async () => {
  const unsent = service(UnsentChanges);
  const comment = { id: undefined as number | undefined, text: 'Locked' };
  phone.isOnline = false;
  await unsent.keep('comments', comment, phone.app.report('Locked'));
  const failed = unsent.keep('comments', { text: 'Lost' }, Promise.reject(new Error('No session')));
  await expect(failed).rejects.toThrow('No session');
  expect(unsent.putBack('comments', [{ id: 7, text: 'Open' }])).toEqual([{ id: 7, text: 'Open' }, comment]);
  comment.id = 8;
  expect(unsent.putBack('comments', [{ id: 8, text: 'Locked' }])).toHaveLength(1);
});
