/*
 * Declares the kinds of failure and collects them by name in $error. Each class extends its own
 * result of errorKind(), so instanceof tells them apart. addCustomError() puts further kinds into
 * the same shared object at run time.
 */
import { ErrorKind, errorKind } from 'core/utils/errors/errorKind';

// The kinds of failure that callers tell apart with `instanceof`. What the server refuses travels as `HTTPReject`.
export class UserCanceledException extends errorKind('UserCanceledException') {}
/**
 * The text has to match the class name by hand: it is what toString() shows, while the key in
 * $error comes from the class itself.
 */
export class ConnectionFailedException extends errorKind('ConnectionFailedException') {}
export class DownloadFailedException extends errorKind('DownloadFailedException') {}
export class IsNilException extends errorKind('IsNilException') {}
export class NotAllowed extends errorKind('NotAllowed') {}
export class NoUserSession extends errorKind('NoUserSession') {}
export class NotLoaded extends errorKind('NotLoaded') {}
export class NotFound extends errorKind('NotFound') {}
export class NotRunning extends errorKind('NotRunning') {}
export class TimeOutException extends errorKind('TimeOutException') {}
export class ClosedException extends errorKind('ClosedException') {}
export class BlockedException extends errorKind('BlockedException') {}
export class AlreadyRunning extends errorKind('AlreadyRunning') {}
export class PlatformNotSupported extends errorKind('PlatformNotSupported') {}
export class ManifestNotFound extends errorKind('ManifestNotFound') {}
export class PermissionMissing extends errorKind('PermissionMissing') {}
export class DBError extends errorKind('DBError') {}
export class DuplicateException extends errorKind('DuplicateException') {}
export class MalformedException extends errorKind('MalformedException') {}

/**
 * A class declared above has to be listed here as well to be found through $error. Kinds added
 * later go into the copy, not into this object.
 */
const kinds = {
  UserCanceledException,
  ConnectionFailedException,
  DownloadFailedException,
  IsNilException,
  NotAllowed,
  NoUserSession,
  NotLoaded,
  NotFound,
  NotRunning,
  TimeOutException,
  ClosedException,
  BlockedException,
  AlreadyRunning,
  PlatformNotSupported,
  ManifestNotFound,
  PermissionMissing,
  DBError,
  DuplicateException,
  MalformedException,
};

/** All kinds by name; a feature may add its own with `addCustomError`. */
export const $error: typeof kinds & Record<string, ErrorKind> = { ...kinds };

export function addCustomError(name: string): void {
  // A second call with the same name keeps the first class, so instanceof checks against it go on
  // working. Only own entries count: an inherited name such as "toString" would still be added.
  if (!Object.hasOwn($error, name)) $error[name] = errorKind(name);
}
