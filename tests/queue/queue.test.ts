// @vitest-environment jsdom
import '@angular/compiler';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { CaseIdResponseMapper } from 'core/utils/sync/CaseIdResponseMapper';
import { FollowUpSpot } from 'tests/queue/FollowUpSpot';
import { TestPhone } from 'tests/queue/TestPhone';

let server: DevServer;
let phone: TestPhone;

/** What the server has of the guards' reports, in the order of arrival. */
const saved = () => server.company.incidents.map(({ notes }) => notes);
const until = (check: () => void) => vi.waitFor(check, { timeout: 5000, interval: 10 });
const arrive = (...notes: string[]) => until(() => expect(saved()).toEqual(notes));

beforeEach(async () => {
  server = await createServer();
  server.company.incidents.length = 0;
  phone = new TestPhone(`${await server.listen()}/api/`);
  await phone.app.logIn('guard');
});

afterEach(async () => {
  phone.close();
  await server.close();
});

describe('the offline queue', () => {
  it('sends what was done without a connection once there is one, in order', async () => {
    phone.isOnline = false;
    for (const notes of ['one', 'two', 'three']) await phone.app.report(notes);
    phone.isOnline = true;
    await arrive('one', 'two', 'three');
  });

  it('sends a follow-up with the id that the server gave to the first report', async () => {
    phone.isOnline = false;
    const ticket = await phone.app.report('broken door', { responseMapper: new CaseIdResponseMapper() });
    await new FollowUpSpot({ ticket, notes: 'mended' }).take();
    await new FollowUpSpot({ ticket, notes: 'locked' }).take();
    phone.isOnline = true;
    await until(() => expect(saved()).toHaveLength(3));
    const id = server.company.incidents[0].id;
    expect(saved()).toEqual(['broken door', `mended ${id}`, `locked ${id}`]);
    expect(await ticket.onSync).toBe(id);
  });
});
