/*
 * Checks that a command given between two requests of a phone is kept, and that one given during
 * an open request answers it.
 */
import { MovableClock } from 'server/MovableClock';
import { RemoteConsole } from 'server/office/RemoteConsole';

it('a command for a phone that has hung up waits for its next request', async () => {
  const remote = new RemoteConsole(new MovableClock());
  const connection = new AbortController();
  const lost = remote.nextOrder('phone', connection.signal);
  // Hanging up ends the held request with null, long before its time is over.
  connection.abort();
  expect(await lost).toBeNull();

  remote.order('phone', 'update');
  const { signal } = new AbortController();
  expect(await remote.nextOrder('phone', signal)).toBe('update');
  const next = remote.nextOrder('phone', signal);
  remote.order('phone', 'update again');
  expect(await next).toBe('update again');
});
