import { UserCanceledException } from 'core/utils/errors/$error';

/** For work that nothing can stop, as when the phone does not answer: at least the user need not wait for its end. */
export function orCancelled<T>(work: PromiseLike<T>, canceller: PromiseLike<unknown>): Promise<T> {
  return Promise.race([work, canceller.then(() => Promise.reject<T>(new UserCanceledException()))]);
}
