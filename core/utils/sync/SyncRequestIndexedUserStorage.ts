/*
 * Ties the general storage of a user's database to the object store for requests; all its
 * operations are inherited.
 */
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { DBObjectStoresUser } from 'core/utils/storage/database/adapter/DBObjectStoresUser';
import { DBStorageUser } from 'core/utils/storage/database/adapter/DBStorageUser';
import type { Stored } from 'core/utils/storage/database/adapter/IDBManager';
import type { CurrentUser } from 'core/utils/tokens/CURRENT_USER';

/**
 * A request as read back: its `$s.h` is the hash by which the queue finds and removes it.
 */
export type StoredRequest = Stored<HTTPRequest>;

/** The requests of one user that wait for the server. */
export class SyncRequestIndexedUserStorage extends DBStorageUser<HTTPRequest> {
  constructor(user?: Pick<CurrentUser, 'id'>) {
    super(DBObjectStoresUser['REQUESTS'], user);
  }
}
