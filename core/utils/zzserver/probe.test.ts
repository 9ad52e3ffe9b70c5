/*
 * Starts the development server within a test and sends it a login, a device status, an upload and
 * a request under a commanded fault. Each step is written to stderr, so the last line shows how
 * far a hanging run came.
 */
import { createServer } from 'server/createServer';
const say = (...a: unknown[]) => process.stderr.write(a.map(String).join(' ') + '\n');
it('reaches the development server from a test of the app', async () => {
  say('start');
  const server = await createServer();
  say('created');
  const address = await server.listen();
  say('listens', address);
  const answer = await fetch(`${address}/api/auth/app`, { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify({ username: 'guard', password: 'guard' }) });
  say('answer', await answer.text());
  const xhr = await new Promise<XMLHttpRequest>((resolve) => {
    const x = new XMLHttpRequest();
    x.open('PUT', `${address}/api/device/status`);
    // The login has to come first, because its answer carries the authorization in a header.
    x.setRequestHeader('Authorization', answer.headers.get('Authorization')!);
    x.setRequestHeader('Content-Type', 'application/json');
    // `loadend` follows success and failure alike, so the promise cannot hang on an error; the
    // status is then 0.
    x.onloadend = () => resolve(x);
    x.send('{"uuid":"1"}');
  });
  say('xhr', xhr.status, xhr.responseText);
  const form = new FormData();
  form.set('log', new Blob(['abc']), 'logcat.zip');
  const up = await fetch(`${address}/api/feedbacks`, { method: 'POST', body: form });
  say(await up.text(), server.company.feedbacks.length, server.requests.length);
  server.fail({ kind: 'lostAnswer', times: 1 });
  // A rejected request becomes text here, so the test still gets to close the server.
  say(await fetch(`${address}/api/user`).catch(String));
  await server.close();
  say('closed');
});
