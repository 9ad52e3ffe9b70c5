import { clock } from 'phone/testing/clock';
import { type Span, toMs } from 'phone/testing/TestClock';

/** Lets time pass until it is done, in whatever way. False when that takes too long. */
export async function during(work: Promise<unknown>, longest: Span = '2 min'): Promise<boolean> {
  let isDone = false;
  const done = () => (isDone = true);
  void work.then(done, done);
  const end = clock.now() + toMs(longest);
  while (!isDone && clock.now() < end) await clock.pass('1 s');
  return isDone;
}
