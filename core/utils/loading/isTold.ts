import { ConnectionFailedException, UserCanceledException } from 'core/utils/errors/$error';
import { HTTPReject } from 'core/utils/http/HTTPReject';

/** Whether `AsyncActionLocker` has told the user of this failure, with `showToastOnLostConnection`. */
export function isTold(failure: unknown): boolean {
  const isLost = failure instanceof HTTPReject && !!failure.connectionFailed;
  return isLost || failure instanceof ConnectionFailedException || failure instanceof UserCanceledException;
}
