/*
 * Plays a swap through against a fresh, listening server: one guard offers his shift, the asked
 * colleague takes it, and the office's approval moves it. Refusals are checked in between, so each
 * step relies on the state that the earlier ones left, and their order matters. At the end a third
 * guard applies for an open shift.
 */
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { approveSwap } from 'server/office/approveSwap';
import { TestClient } from 'server/TestClient';

const [OWN, FREE] = ['shiftcase/2008', 'shiftcase/2012'];

describe('A shift', () => {
  let server: DevServer;
  const as = async (name: string) => await new TestClient(address).logIn(name);
  let address: string;
  beforeEach(async () => {
    server = await createServer();
    address = await server.listen();
  });
  afterEach(() => server.close());

  it('changes hands when its guard offers it, the asked colleague takes it, and the office agrees', async () => {
    const [brandt, nowak, yildiz] = await Promise.all(['guard', 'nowak', 'yildiz'].map(as));
    // Gives the refusal's message, or 'done' without one, so that success and refusal are checked
    // alike.
    const answer = async (client: TestClient, method: string, route: string, body: object = {}) =>
      (await client.send<{ createId: number }>(method, route, body)).error?.msg ?? 'done';
    // 103 is the colleague who accepts below and has the shift in the end.
    const offer = { reason: 'Taufe', userId: 103 };
    expect(await answer(nowak, 'POST', `${OWN}/swap`, offer)).toBe('NOT_ALLOWED');
    const { createId } = (await brandt.send<{ createId: number }>('POST', `${OWN}/swap`, offer)).result;
    const swap = `${OWN}/swap/${createId}`;
    // A shift that has a request cannot be offered again.
    expect(await answer(brandt, 'POST', `${OWN}/swap`, offer)).toBe('NOT_ALLOWED');
    expect(await answer(yildiz, 'POST', `${swap}/accept`)).toBe('NOT_ALLOWED');
    // An offer to one colleague takes no applications from others.
    expect(await answer(yildiz, 'POST', `${swap}/apply`)).toBe('NOT_ALLOWED');
    expect(await answer(nowak, 'POST', `${swap}/accept`)).toBe('done');
    // After the colleague has accepted, the offer can no longer be withdrawn.
    expect(await answer(brandt, 'DELETE', swap)).toBe('NOT_ALLOWED');

    expect(approveSwap(server.company)).toEqual({ id: createId });
    expect(server.company.shiftCases.find(({ id }) => id === 2008)!.userIds).toEqual([103]);
    expect(await answer(yildiz, 'POST', `${FREE}/applications`)).toBe('done');
    expect(await answer(yildiz, 'POST', `${FREE}/applications`)).toBe('NOT_ALLOWED');
  });
});
