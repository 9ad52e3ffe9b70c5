import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoreIndex } from 'core/utils/storage/database/adapter/DBObjectStoreIndex';
import { DBObjectStoresUser } from 'core/utils/storage/database/adapter/DBObjectStoresUser';
import { DBStorageUser } from 'core/utils/storage/database/adapter/DBStorageUser';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { testStorage } from 'core/utils/storage/testing/storage';

class Request extends Model {
  timestamp = '';
  url = '';
  options: Record<string, unknown> = {};
  body?: unknown = undefined;

  constructor(parameters?: Partial<Request>) {
    super(SerializerMapping.HTTPRequest);
    this.construct(parameters);
  }
}

const stores = {
  TEST: new DBObjectStore({
    name: 'test',
    type: SerializerMapping.HTTPRequest,
    index: [new DBObjectStoreIndex({ name: 'reqId', path: 'options.$reqId' }), new DBObjectStoreIndex({ name: 'url' })],
  }),
};

class Requests extends DBStorageUser<Request> {
  constructor(user?: { id: number }) {
    super(stores.TEST, user);
  }
}

describe('a store of records', () => {
  let user: { id: number } | null;

  beforeEach(() => {
    Object.assign(DBObjectStoresUser, stores);
    user = { id: 7 };
    TestBed.configureTestingModule({ providers: testStorage({ user: () => user }) });
  });

  afterEach(() => {
    delete DBObjectStoresUser['TEST'];
  });

  it('gives a record back as it was, and leaves the one it was given alone', async () => {
    const requests = new Requests();
    const body: Record<string, unknown> = { list: ['a', () => 1, 'b'], none: null };
    body['self'] = body;
    const request = new Request({ url: '/scans', options: { $reqId: 'r1', offline: true }, body });

    await requests.add(request);
    const read = await requests.get(request);

    expect(read).toMatchObject({
      $s: request.$s,
      timestamp: request.timestamp,
      url: '/scans',
      options: { $reqId: 'r1', offline: true },
    });
    const stored = read!.body as typeof body;
    expect(stored['list']).toEqual(['a', 'b']);
    expect(stored['none']).toBeNull();
    expect(stored['self']).toBe(stored);
    expect(request.options['$reqId']).toBe('r1');
    expect(body['list']).toHaveLength(3);
  });
  it('counts', async () => {
    const requests = new Requests();
    expect(await requests.getSize()).toBe(0);
    void HookService; void QueryFilter;
  });
});
