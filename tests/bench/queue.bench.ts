// @vitest-environment jsdom
import '@angular/compiler';
import { createServer } from 'server/createServer';
import { Hook } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { SyncRequestIndexedUserStorage } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { measure, median, timed } from 'tests/bench/measure';
import { TestPhone } from 'tests/queue/TestPhone';

const ROUNDS = 5;
const REPORTS = 200;
/** Adds that are timed with about the wanted number of rows waiting. */
const ADDS = 20;
/** An add costs the same however many wait, give or take what else the machine does. */
const CHANCE = 1.5;

measure('queue', async () => {
  const server = await createServer();
  const phone = new TestPhone(`${await server.listen()}/api/`);
  try {
    await phone.app.logIn('guard');
    const rounds: { queue: number; loop: number }[] = [];
    while (rounds.length < ROUNDS) {
      const sent: HTTPRequest[] = [];
      rounds.push({ queue: await sendQueued(phone, sent), loop: await sendBare(phone, sent) });
    }
    const perSecond = (ms: number) => (REPORTS / ms) * 1000;
    const queue = perSecond(median(rounds.map((round) => round.queue)));
    const loop = perSecond(median(rounds.map((round) => round.loop)));

    phone.isOnline = false;
    const withFew = await medianAdd(phone, 10);
    const withMany = await medianAdd(phone, 1000);
    return [
      { what: 'Requests through the queue', value: queue, unit: 'per second', aim: loop / 2, atLeast: true },
      { what: 'Requests of a bare loop: store, send, delete', value: loop, unit: 'per second' },
      { what: 'Adding a request with 10 waiting', value: withFew, unit: 'ms' },
      { what: 'Adding a request with 1,000 waiting', value: withMany, unit: 'ms', aim: withFew * CHANCE },
    ];
  } finally {
    phone.close();
    await server.close();
  }
});

async function sendQueued({ app }: TestPhone, sent: HTTPRequest[]): Promise<number> {
  const hooks = app.injector.get(HookService);
  const store = new SyncRequestIndexedUserStorage(app.user!);
  const allSynced = new Promise<void>((resolve) => {
    const deregister = hooks.register(Hook.OFFLINE_REQUEST_SYNCED, (_reply: unknown, request: HTTPRequest) => {
      if (sent.push(request) < REPORTS) return;
      deregister();
      resolve();
    });
  });
  return timed(async () => {
    for (let i = 0; i < REPORTS; i++) await app.report(`Round ${i}`);
    await allSynced;
    while (await store.getSize()) await new Promise((resolve) => setTimeout(resolve));
  });
}

/** The least that keeps a request safe until the server has it. */
function sendBare({ app, session }: TestPhone, requests: HTTPRequest[]): Promise<number> {
  const store = new SyncRequestIndexedUserStorage(app.user!);
  const headers = { 'Content-Type': 'application/json', Authorization: session!.token };
  return timed(async () => {
    for (const request of requests) {
      await store.add(request);
      const reply = await fetch(request.url!, { method: 'POST', headers, body: JSON.stringify(request.data) });
      if (!reply.ok) throw new Error(`The server answers ${reply.status}`);
      await reply.json();
      await store.delete(request);
    }
  });
}

async function medianAdd({ app }: TestPhone, waiting: number): Promise<number> {
  const store = new SyncRequestIndexedUserStorage(app.user!);
  for (let size = await store.getSize(); size < waiting - ADDS / 2; size++) await app.report('Waiting');
  const times: number[] = [];
  while (times.length < ADDS) times.push(await timed(() => app.report('Timed')));
  return median(times);
}
