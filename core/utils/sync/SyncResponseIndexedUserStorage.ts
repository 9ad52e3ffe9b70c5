import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { DBObjectStoresUser } from 'core/utils/storage/database/adapter/DBObjectStoresUser';
import { DBStorageUser } from 'core/utils/storage/database/adapter/DBStorageUser';
import type { CurrentUser } from 'core/utils/tokens/CURRENT_USER';

/** What was kept of the replies that later requests of the same user need. */
export class SyncResponseIndexedUserStorage extends DBStorageUser<HTTPResponse> {
  constructor(user?: Pick<CurrentUser, 'id'>) {
    super(DBObjectStoresUser['RESPONSES'], user);
  }
}
