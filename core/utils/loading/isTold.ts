import { ConnectionFailedException, UserCanceledException } from 'core/utils/errors/$error';
import { HTTPReject } from 'core/utils/http/HTTPReject';

/**
 * Whether the user knows of this failure: `AsyncActionLocker` has told him, with `showToastOnLostConnection`, or he was
 * logged out.
 */
export function isTold(failure: unknown): boolean {
  const isKnown = failure instanceof HTTPReject && !!(failure.connectionFailed || failure.sessionExpired);
  return isKnown || failure instanceof ConnectionFailedException || failure instanceof UserCanceledException;
}
