import { MalformedException, NotFound } from 'core/utils/errors/$error';

/** The caller has named what does not belong to the slice: the phone's storage has nothing to do with it. */
export function isMistake(error: unknown): boolean {
  return error instanceof NotFound || error instanceof MalformedException;
}
