/** Why the phone's file system refuses. The app gets the code alone. */
export const FileErrorCode = {
  NOT_FOUND: 1,
  SECURITY: 2,
  ABORTED: 3,
  NOT_READABLE: 4,
  ENCODING: 5,
  NO_MODIFICATION_ALLOWED: 6,
  INVALID_STATE: 7,
  INVALID_MODIFICATION: 9,
  QUOTA_EXCEEDED: 10,
  TYPE_MISMATCH: 11,
  PATH_EXISTS: 12,
} as const;

/**
 * The code is what counts; the message only helps when reading a log.
 */
export class FileError extends Error {
  constructor(readonly code: number) {
    super(`File error ${code}`);
  }
}

/**
 * Names of the browser's exceptions. Its file system throws a TypeError for a name that it does
 * not allow, hence ENCODING.
 */
const CODES: Record<string, number> = {
  NotFoundError: FileErrorCode.NOT_FOUND,
  TypeMismatchError: FileErrorCode.TYPE_MISMATCH,
  InvalidModificationError: FileErrorCode.INVALID_MODIFICATION,
  NoModificationAllowedError: FileErrorCode.NO_MODIFICATION_ALLOWED,
  QuotaExceededError: FileErrorCode.QUOTA_EXCEEDED,
  TypeError: FileErrorCode.ENCODING,
};

/**
 * Can be applied repeatedly: the store converts its errors and entries convert again, and the
 * first code survives. Unknown errors become NOT_READABLE.
 */
export function asFileError(error: unknown): FileError {
  if (error instanceof FileError) return error;
  const name = error instanceof Error || error instanceof DOMException ? error.name : '';
  return new FileError(CODES[name] ?? FileErrorCode.NOT_READABLE);
}
