/*
 * Adds the two stores of the queue, requests and responses, to the shared table of the user's
 * database. Both have a unique index on the request's id, so that one id finds at most one row in
 * each.
 */
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoreIndex } from 'core/utils/storage/database/adapter/DBObjectStoreIndex';
import { DBObjectStoresUser } from 'core/utils/storage/database/adapter/DBObjectStoresUser';

/** Configuration step: what waits for the server lies in the database of the user who sent it. */
export function registerSyncStores(): void {
  // A function, so that each store gets an index object of its own.
  const reqId = () => new DBObjectStoreIndex({ name: 'reqId', path: 'options.$reqId', unique: true });
  const uniqueMarker = new DBObjectStoreIndex({ name: 'uniqueMarker', path: 'options.uniqueMarker', unique: true });
  DBObjectStoresUser['REQUESTS'] = new DBObjectStore({
    name: 'requests',
    type: SerializerMapping.HTTPRequest,
    index: [reqId(), uniqueMarker],
  });
  DBObjectStoresUser['RESPONSES'] = new DBObjectStore({
    name: 'responses',
    type: SerializerMapping.HTTPResponse,
    index: [reqId()],
  });
}
