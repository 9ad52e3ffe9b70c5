/*
 * Drives the poll loop by hand under a fake clock, so that requests, pauses and the 3 s that prove
 * a connection can be checked to the millisecond. The test server keeps a handle for each request,
 * and a test answers or fails it by its index. What the service announces through the hooks is
 * collected in `told`, in the order it comes. Moving the clock by 0 ms lets settled promises run
 * on without time passing.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { PollNotificationService } from 'core/utils/realTime/PollNotificationService';
import { type EventType, SERVER_EVENTS, type ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';

/** Answers when the test wants it to. */
class Server {
  readonly polls: { types: EventType[]; at: number; answer(events: ServerEvent[]): void; fail(): void }[] = [];

  poll(types: EventType[]): Promise<ServerEvent[]> {
    return new Promise((answer, fail) => this.polls.push({ types, at: Date.now(), answer, fail }));
  }

  /**
   * Rejecting a request that is already settled changes nothing, and before the first one there is
   * nothing to reject, so `stop` may call this at any moment.
   */
  cancel(): void {
    this.polls.at(-1)?.fail();
  }
}

const memo = { event: 'MEMO::NEW', data: { id: 7 } };

describe('the poll for server events', () => {
  let server: Server;
  let poll: PollNotificationService;
  let hooks: HookService;
  let told: unknown[][];

  beforeEach(() => {
    vi.useFakeTimers();
    server = new Server();
    TestBed.configureTestingModule({ providers: [{ provide: SERVER_EVENTS, useValue: server }] });
    poll = TestBed.inject(PollNotificationService);
    hooks = TestBed.inject(HookService);
    told = [];
    for (const hook of ['API_EVENT', 'POLL_CONNECTED', 'POLL_DISCONNECTED']) {
      // A hook without an argument is noted by its name alone, as POLL_DISCONNECTED is.
      hooks.register(hook, (argument) => told.push(argument === undefined ? [hook] : [hook, argument]));
    }
  });
  afterEach(() => {
    // The loop ends while the fake clock still runs, so a pending 3 s timer is cleared on the
    // clock that set it.
    poll.stop();
    Reflect.deleteProperty(navigator, 'connection');
    vi.useRealTimers();
  });

  it('passes events on, asks again at once, and tells of the connection 3 s after its first request', async () => {
    poll.start(['memo', 'alarm']);
    poll.start(['case']); // one loop is enough
    await vi.advanceTimersByTimeAsync(1000);
    server.polls[0].answer([memo]);
    await vi.advanceTimersByTimeAsync(0);
    expect(server.polls.map(({ types }) => types)).toEqual([
      ['memo', 'alarm'],
      ['memo', 'alarm'],
    ]);
    // The second request has not restarted the 3 s: 1000 + 1999 is 1 ms short of them, counted
    // from the first.
    await vi.advanceTimersByTimeAsync(1999);
    expect(told).toEqual([['API_EVENT', [memo]]]);
    await vi.advanceTimersByTimeAsync(1);
    expect(told.at(-1)).toEqual(['POLL_CONNECTED', 3000]);
  });

  it('tells once of a lost connection, only when there was one, and tries again after 5 s', async () => {
    poll.start(['memo']);
    server.polls[0].fail();
    await vi.advanceTimersByTimeAsync(5000);
    expect(told).toEqual([]);
    await vi.advanceTimersByTimeAsync(3000);
    // The request sent at 5 s was proven at 8 s, so its failure is told. The next, at 13 s, fails
    // at once with no connection to lose; the fourth goes out at 18 s.
    for (const index of [1, 2]) {
      server.polls[index].fail();
      await vi.advanceTimersByTimeAsync(5000);
    }
    expect(told.map(([hook]) => hook)).toEqual(['POLL_CONNECTED', 'POLL_DISCONNECTED']);
    expect(server.polls).toHaveLength(4);
  });

  it('rests while there is no network, and asks again when it is back or may be back', async () => {
    const connection = { type: 'none' };
    Object.assign(navigator, { connection });
    poll.start(['alarm']);
    server.polls[0].fail();
    await vi.advanceTimersByTimeAsync(12_000);
    expect(server.polls).toHaveLength(1);
    connection.type = 'wifi';
    // The wait looks at the network once a second, so the return is noticed within this time.
    await vi.advanceTimersByTimeAsync(1000);
    expect(server.polls).toHaveLength(2);
    connection.type = 'none';
    server.polls[1].fail();
    // Still cut off: the wait gives up after 20 s and the loop asks all the same.
    await vi.advanceTimersByTimeAsync(21_000);
    expect(server.polls).toHaveLength(3);
  });

  it('does not count as connected by a request that was answered before the next one failed', async () => {
    poll.start(['memo']);
    await vi.advanceTimersByTimeAsync(1000);
    server.polls[0].answer([]);
    await vi.advanceTimersByTimeAsync(500);
    server.polls[1].fail();
    // The failure at 1.5 s dropped the first timer. The third request goes out at 6.5 s and starts
    // a new one, due at 9.5 s; this stops 1 ms before it.
    await vi.advanceTimersByTimeAsync(5000 + 2999);
    expect(told).toEqual([['API_EVENT', []]]);
    await vi.advanceTimersByTimeAsync(1);
    expect(told.at(-1)).toEqual(['POLL_CONNECTED', 3000]);
  });

  it('a fault in a feature is no lost connection', async () => {
    hooks.register('API_EVENT', () => {
      throw new Error('A memo cannot be read');
    });
    poll.start(['memo']);
    await vi.advanceTimersByTimeAsync(3000);
    server.polls[0].answer([memo]);
    await vi.advanceTimersByTimeAsync(0);
    // The error thrown by the hook neither ends the loop nor counts as a failed request: the next
    // one is open, and no POLL_DISCONNECTED follows.
    expect(server.polls).toHaveLength(2);
    expect(told.map(([hook]) => hook)).toEqual(['POLL_CONNECTED', 'API_EVENT']);
  });

  it('the loop of the last user does nothing more, also when the next one logs in within its pause', async () => {
    poll.start(['memo']);
    await vi.advanceTimersByTimeAsync(2000);
    hooks.execute('RESET_APP');
    await vi.advanceTimersByTimeAsync(500);
    poll.start(['case']);
    // The reset at 2 s cleared the first timer, due at 3 s. The login at 2.5 s has its own, due at
    // 5.5 s, 1 ms from here.
    await vi.advanceTimersByTimeAsync(2999);
    expect(told).toEqual([]);
    // The old loop wakes from its pause at 7 s, finds another symbol in `loop` and ends without a
    // further request.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(server.polls.map(({ types }) => types)).toEqual([['memo'], ['case']]);
  });

  it('does not flood a server that answers at once: the fourth time it waits 20 s', async () => {
    poll.start(['memo']);
    // The first three answers pass the cool-down at once and open requests two to four; the fourth
    // falls into the same second and is held back.
    for (const index of [0, 1, 2, 3]) {
      server.polls[index].answer([]);
      await vi.advanceTimersByTimeAsync(1);
    }
    expect(server.polls).toHaveLength(4);
    await vi.advanceTimersByTimeAsync(20_000);
    expect(server.polls).toHaveLength(5);
  });
});
