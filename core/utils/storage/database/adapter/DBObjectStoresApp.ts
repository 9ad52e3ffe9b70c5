import type { DBObjectStores } from 'core/utils/storage/database/adapter/DBObjectStore';

/** The stores of the app's own database. Their owners add them while the app is configured, before it opens. */
export const DBObjectStoresApp: DBObjectStores = {};
