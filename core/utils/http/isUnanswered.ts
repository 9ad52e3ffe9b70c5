import { HTTPReject } from 'core/utils/http/HTTPReject';

/** Whether a request has failed because no answer of the server came through. */
export function isUnanswered(failure: unknown): boolean {
  return failure instanceof HTTPReject && !!failure.connectionFailed;
}
