import { Failure, Success } from 'core/utils/plugin/callbacks';

/** What a call fails with that the phone has left without an answer, and nothing else does. */
export const NO_ANSWER = 'No answer';
/** What waits for a page that has slept reaches it within this time. */
const AFTER_SLEEP_MS = 1000;

/**
 * For calls that the phone may never answer: fails with `NO_ANSWER` after the limit. A limit that ran out while the page
 * slept lets the answers that wait for it through first.
 *
 * Work that takes long and shows meanwhile that it goes on may have until `patientUntil`, a time of `performance.now()`.
 */
export function answerWithin<Answer = void>(
  limitMs: number,
  call: (success: Success<Answer>, failure: Failure) => void,
  patientUntil?: () => number,
): Promise<Answer> {
  let limit: ReturnType<typeof setTimeout>;
  return new Promise<Answer>((resolve, reject) => {
    let hasSlept = false;
    const wait = (ms: number) => {
      const end = performance.now() + ms;
      limit = setTimeout(() => {
        const left = patientUntil ? patientUntil() - performance.now() : 0;
        const isLate = performance.now() - end > AFTER_SLEEP_MS;
        if (isLate && !hasSlept) wait(AFTER_SLEEP_MS);
        else if (left > 0) wait(left);
        else reject(NO_ANSWER);
        hasSlept = isLate; // some pages have all their timers late
      }, ms);
    };
    wait(limitMs);
    call(resolve, reject);
  }).finally(() => clearTimeout(limit));
}
