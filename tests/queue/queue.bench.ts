// @vitest-environment jsdom
import '@angular/compiler';
import { afterAll, bench, describe } from 'vitest';
import { createServer } from 'server/createServer';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { SyncRequestIndexedUserStorage } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { incident } from 'tests/queue/TestApp';
import { TestPhone } from 'tests/queue/TestPhone';

/**
 * Measures what the queue costs compared with the least that storing, sending and deleting takes,
 * and how an add fares with few or many rows waiting. Server, phone and login are set up once
 * before the benchmarks and shared by them, so their cost is not measured. What one run leaves in
 * the database is still there for the next, which the setup of the adds takes into account.
 */
const REQUESTS = 100;

const server = await createServer();
const phone = new TestPhone(`${await server.listen()}/api/`);
await phone.app.logIn('guard');

afterAll(async () => {
  phone.close();
  await server.close();
});

describe(`${REQUESTS} requests stored, sent and deleted`, () => {
  bench('by a bare loop', async () => {
    const store = new SyncRequestIndexedUserStorage();
    const url = phone.app.url('incidents');
    const headers = { Authorization: phone.session!.token, 'Content-Type': 'application/json' };
    const requests = Array.from({ length: REQUESTS }, (_, index) => {
      const options = new HTTPReqOptions({ description: { type: 'CAPTURE_EVENT', details: `${index}` } });
      return new HTTPRequest({ method: 'POST', url, data: incident(`${index}`), options });
    });
    for (const request of requests) await store.add(request);
    for (const request of requests) {
      // The phone has replaced the global fetch, so the bare loop pays for the same simulated
      // network as the queue. The reply is read to its end before the row is deleted.
      await (await fetch(url, { method: 'POST', headers, body: JSON.stringify(request.data) })).json();
      await store.delete(request);
    }
  });

  bench('by the queue', async () => {
    // Offline while the reports are added, so that all of them wait before the first is sent, as
    // in the bare loop.
    phone.isOnline = false;
    for (let index = 0; index < REQUESTS; index++) await phone.app.report(`${index}`);
    phone.isOnline = true;
    phone.app.queue.startSyncing(true);
    // Looks every millisecond whether the queue has run empty; the timer lets the queue work in
    // between.
    while (phone.app.queue.oProgress.all.total) await new Promise((resolve) => setTimeout(resolve, 1));
  });
});

describe('an add', () => {
  for (const waiting of [10, 1000]) {
    bench(
      `with ${waiting} rows waiting`,
      async () => {
        await phone.app.report('one more', { uniqueMarker: 'MEASURED' }); // the number stays as it is
      },
      {
        setup: async () => {
          phone.isOnline = false;
          // Tops up what is already stored instead of starting from nothing: with 11 rows present
          // and 1000 wanted, 989 are added. The phone is offline, so none of them leaves during
          // the measurement.
          const { length } = await phone.databases.run('101', 'SELECT hash FROM requests', []);
          for (let index = length; index < waiting; index++) await phone.app.report(`${index}`);
        },
      },
    );
  }
});
