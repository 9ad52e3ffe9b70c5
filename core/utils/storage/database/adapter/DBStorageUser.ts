import { NoUserSession } from 'core/utils/errors/$error';
import type { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import type { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoresUser } from 'core/utils/storage/database/adapter/DBObjectStoresUser';
import { SQLiteManager } from 'core/utils/storage/database/adapter/SQLiteManager';
import { CURRENT_USER, CurrentUser } from 'core/utils/tokens/CURRENT_USER';

/**
 * A store of one user's database. It belongs to that user for good: at the next logout it closes, and whoever needs
 * the store of the next user makes a new one.
 */
export abstract class DBStorageUser<T extends Model> extends SQLiteManager<T> {
  protected constructor(store: DBObjectStore, user?: Pick<CurrentUser, 'id'>) {
    const owner = user ?? service(CURRENT_USER).getCurrent();
    if (!owner) throw new NoUserSession();
    super(String(owner.id), DBObjectStoresUser, store, true);
  }
}
