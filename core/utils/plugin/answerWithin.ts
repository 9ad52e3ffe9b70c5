import { Failure, Success } from 'core/utils/plugin/callbacks';

/** For calls that the phone may never answer: fails with "Timeout" after the limit. */
export function answerWithin<Answer = void>(
  limitMs: number,
  call: (success: Success<Answer>, failure: Failure) => void,
): Promise<Answer> {
  let limit: ReturnType<typeof setTimeout>;
  return new Promise<Answer>((resolve, reject) => {
    limit = setTimeout(() => reject('Timeout'), limitMs);
    call(resolve, reject);
  }).finally(() => clearTimeout(limit));
}
