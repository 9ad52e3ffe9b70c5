import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';

/**
 * For what a supervisor decides: it is sent while he waits. Resolves with nothing when it did not arrive; then he has
 * been told, and everything stays as it is for another try.
 */
export async function sendNow<T>(request: (canceller: Promise<void>) => Promise<T>): Promise<T | undefined> {
  const options = { showToastOnLostConnection: true, stopProgressOnSuccess: true };
  try {
    return await service(AsyncActionLocker).load(request, options);
  } catch (error) {
    service(Log).warn('Nothing was changed', error);
    return undefined;
  }
}
