// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { service } from 'core/utils/service';
import { TestPhone } from 'tests/queue/TestPhone';

/**
 * Checks that keys taken and handed back reach the server in order, that waiting hand-overs
 * survive a reload, and that a tag belongs to one key. take() and handBack() first change the key
 * on the phone and then register the change, as a request that may wait for a position. steps()
 * shows what the server was asked, holders() what came of it. Each test gets its own server and
 * phone, so the tests can change zones and key cases freely.
 */
const [RING, KEY_ON_RING, SINGLE] = [801, 802, 804];
const BRANDT = { id: 101, lastName: 'Brandt', date: '2025-03-12T11:00:00' };
const LONGEST_WAIT = { timeout: 60_000 };

let server: DevServer;
let phone: TestPhone;

beforeEach(async () => {
  server = await createServer();
  phone = new TestPhone(`${await server.listen()}/api/`);
  await phone.app.logIn('guard');
});

afterEach(async () => {
  phone.close();
  await server.close();
});

const keys = () => service(KeyDAO);
async function keyInTree(id: number): Promise<KeyRecord> {
  const all = (await keys().getKeyTree())!.keys;
  // Looks at the top level and one level of children, which is enough for a ring and its keys.
  return all.flatMap((key) => [key, ...(key.children ?? [])]).find((key) => key.id === id)!;
}
async function take(id: number, chosen: number[] = []): Promise<void> {
  // The ring and the chosen keys get their holder before the tree is read, so the record that is
  // registered already shows it.
  for (const one of [id, ...chosen]) keys().updateKey({ id: one, user: BRANDT });
  await keys().registerKey(await keyInTree(id), chosen);
}
async function handBack(id: number): Promise<void> {
  keys().updateKey({ id, user: {} });
  await keys().unRegisterKey(await keyInTree(id), []);
}
/**
 * Failed attempts count too, which is what lets the test wait for one while the route answers with
 * 500.
 */
const steps = () =>
  server.requests.filter(({ route }) => route === 'keycases').map(({ method, body }) => [method, body['keyId']]);
/**
 * One pair per hand-over, in the order the server made them: [101, false] means that user 101
 * still has the key.
 */
const holders = (id: number) =>
  server.company.keyCases.filter(({ keyId }) => keyId === id).map(({ userId, returned }) => [userId, !!returned]);

it('take and hand back arrive in their order, also when the take waits for its position or has failed', async () => {
  // With this setting the key requests need a position, so positionTakesMs holds them back.
  for (const zone of server.company.zones) zone.gpsSettings.key = true;
  phone.positionTakesMs = 1500;
  await take(RING, [KEY_ON_RING]);
  await take(SINGLE);
  phone.positionTakesMs = 0;
  // One of them belongs to what is still held back, the other is about something else.
  await handBack(KEY_ON_RING);
  await phone.app.report('Gate open');
  await vi.waitFor(() => expect(server.company.incidents.at(-1)).toMatchObject({ notes: 'Gate open' }), LONGEST_WAIT);
  // The report has overtaken the key requests. The hand-back has not, although it could go at
  // once: it concerns a key whose take still waits.
  expect(steps()).toEqual([]);
  await vi.waitFor(() => expect(steps()).toHaveLength(3), LONGEST_WAIT);
  // The ring is still out while its key is back. This needs the take to arrive first, since it
  // covers both.
  expect([holders(RING), holders(KEY_ON_RING)]).toEqual([[[101, false]], [[101, true]]]);

  const mend = server.fail({ kind: 'status', status: 500, route: 'keycases' });
  await handBack(SINGLE);
  await take(SINGLE);
  await vi.waitFor(() => expect(steps().length).toBeGreaterThan(3), LONGEST_WAIT);
  mend();
  await phone.app.report('Gate closed');
  await vi.waitFor(() => expect(server.company.incidents.at(-1)).toMatchObject({ notes: 'Gate closed' }), LONGEST_WAIT);
  // The first three steps are those from above. After them only the hand-back was tried; the new
  // take of the same key stays behind it even while a report passes.
  expect(steps().slice(3)).toEqual([['PUT', SINGLE]]);
  phone.moveClock(11_000);
  await vi.waitFor(
    () =>
      expect(holders(SINGLE)).toEqual([
        [101, true],
        [101, false],
      ]),
    LONGEST_WAIT,
  );
});

it('a hand-over that waits survives a reload of the keys; once it has arrived, the server knows better', async () => {
  await keys().getKeyTree();
  phone.positionTakesMs = 1500;
  for (const zone of server.company.zones) zone.gpsSettings.key = true;
  // Loads the tree from the server again, now that the zones ask for a position.
  await keys().getKeyTree(true);
  await take(RING, [KEY_ON_RING]);
  await keys().getKeyTree(true);
  // The server does not know of the take yet, so the reloaded keys would be without a holder if
  // the waiting request were not laid over them.
  expect([(await keyInTree(RING)).user, (await keyInTree(KEY_ON_RING)).user]).toEqual([BRANDT, BRANDT]);
  expect(keys().findKeyByTagId('04E80101')?.user).toEqual(BRANDT);
  expect(await service(ScannableDAO).get('04E80101')).toMatchObject({ user: BRANDT }); // and when it is scanned

  await vi.waitFor(() => expect(steps()).toHaveLength(1), LONGEST_WAIT);
  const nowak = server.company.keyCases.find(({ keyId }) => keyId === RING)!;
  // Somebody else gets the ring on the server. As the take has arrived, a reload must now show
  // this holder and no longer the phone's own.
  nowak.userId = 103;
  await vi.waitFor(async () => {
    await keys().getKeyTree(true);
    expect((await keyInTree(RING)).user).toMatchObject({ id: 103, lastName: 'Nowak' });
  }, LONGEST_WAIT);
});

it('a tag is linked to one key alone', async () => {
  await phone.app.logIn('supervisor');
  const key = await keyInTree(SINGLE);
  // The tag already belongs to another key, so linking it is refused, and the key keeps its own
  // until that is removed below.
  await expect(keys().editIdentifier(key, '04E80101')).rejects.toMatchObject({ stack: 'DUPLICATE' });
  await keys().removeIdentifier(key);
  expect(await keys().editIdentifier(key, '04NEW')).toBe(true);
  expect(server.company.keys.find(({ id }) => id === SINGLE)?.identifier).toBe('04NEW');
});
