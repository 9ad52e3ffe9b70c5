/*
 * Checks which row a RowIndex hands out next and how many it counts, with real QueuedRow objects
 * built from bare requests. The cases change fields of rows already added, and `next` has to judge
 * each row as it stands at the call. It leaves the row in the index, so taking it out is a
 * separate step.
 */
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { QueuedRow } from 'core/utils/sync/QueuedRow';
import { RowIndex } from 'core/utils/sync/RowIndex';

const rowWith = (options: Partial<HTTPReqOptions>) =>
  new QueuedRow(new HTTPRequest({ options: new HTTPReqOptions(options) }));
const rowOf = (priority: number) => rowWith({ priority });

it('A request that has left the queue is not taken off the count a second time', () => {
  const index = new RowIndex();
  const [sent, alarm] = [rowOf(40), rowOf(50)];
  index.add(sent);
  index.remove(sent);
  // A newer sign of life replaces it in the moment in which it arrives.
  sent.isSettled = true;
  // The row was already taken off the count by `remove`, so only the alarm may be left in the sum.
  index.noteChange(sent);
  index.add(alarm);
  expect([...index.count().values()].reduce((sum, count) => sum + count)).toBe(1);
});

it('A logout goes last, after photos, what waits for its position, and what was queued behind it', () => {
  const index = new RowIndex();
  const none = new Set<QueuedRow>();
  const scan = rowWith({ heldUntil: Date.now() + 20_000 });
  // The logout gets the default MEDIUM priority; being session-bound and below HIGH is what sets
  // `endsSession`.
  const [logout, photo, step] = [rowWith({ isSessionBound: true }), rowOf(20), rowOf(30)];
  for (const row of [scan, logout, photo, step]) index.add(row);
  const sent: (QueuedRow | undefined)[] = [];
  const send = () => {
    const row = index.next(0, none);
    sent.push(row);
    if (row) index.remove(row);
  };
  for (let i = 0; i < 3; i++) send();
  scan.options.heldUntil = undefined;
  for (let i = 0; i < 2; i++) send();
  // At the third call only the held scan and the logout are left, hence `undefined`.
  expect(sent).toEqual([step, photo, undefined, scan, logout]);

  // What has failed lately stays for the next login.
  photo.options.failCount = 1;
  photo.lastTry = new Date().toISOString();
  index.add(photo);
  index.add(logout);
  expect(index.next(0, none)).toBe(logout);
});

it('No logout waits for photos behind one that got stuck, nor for ever for new scans', () => {
  const index = new RowIndex();
  const none = new Set<QueuedRow>();
  const [stuck, photo] = [1, 2].map(() => new QueuedRow(new HTTPRequest({ data: { file: 'file:///1.jpg' } })));
  const logout = rowWith({ isSessionBound: true });
  for (const row of [stuck, photo, logout]) index.add(row);
  // An upload counts as being sent without any time limit.
  stuck.sendingSince = performance.now();
  expect(index.next(0, none)).toBe(logout);

  index.add(rowWith({ heldUntil: Date.now() + 20_000 }));
  expect(index.next(0, none)).toBeUndefined();
  const now = performance.now();
  // 61 seconds exceed LOGOUT_PATIENCE_MS, while `Date.now` is unchanged and the scan still held.
  const clock = vi.spyOn(performance, 'now').mockReturnValue(now + 61_000);
  expect(index.next(0, none)).toBe(logout);
  clock.mockRestore();
});
