import type { Model } from 'core/utils/model/Model';
import type { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoresApp } from 'core/utils/storage/database/adapter/DBObjectStoresApp';
import { SQLiteManager } from 'core/utils/storage/database/adapter/SQLiteManager';

/** A store of the app's own database, which stays open while the app runs. */
export abstract class DBStorageApp<T extends Model> extends SQLiteManager<T> {
  protected constructor(store: DBObjectStore) {
    super('app', DBObjectStoresApp, store, false);
  }
}
