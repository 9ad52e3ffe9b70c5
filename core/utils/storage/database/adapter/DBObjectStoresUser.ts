import type { DBObjectStores } from 'core/utils/storage/database/adapter/DBObjectStore';

/** The stores of every user's database. Their owners add them while the app is configured, before one opens. */
export const DBObjectStoresUser: DBObjectStores = {};
