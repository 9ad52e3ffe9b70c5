import { Injectable } from '@angular/core';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoreIndex } from 'core/utils/storage/database/adapter/DBObjectStoreIndex';
import { DBObjectStoresApp } from 'core/utils/storage/database/adapter/DBObjectStoresApp';
import { DBStorageApp } from 'core/utils/storage/database/adapter/DBStorageApp';
import type { SessionPiece } from 'core/utils/storage/session/SessionPiece';

/** Configuration step. */
export function defineSessionStore(): void {
  DBObjectStoresApp['SESSION'] = new DBObjectStore({
    name: 'session',
    type: SerializerMapping.SessionPiece,
    index: [new DBObjectStoreIndex({ name: 'type' }), new DBObjectStoreIndex({ name: 'path' })],
  });
}

/** The rows of the stored session. */
@Injectable({ providedIn: 'root' })
export class SessionIndexedStorage extends DBStorageApp<SessionPiece> {
  constructor() {
    super(DBObjectStoresApp['SESSION']);
  }
}
