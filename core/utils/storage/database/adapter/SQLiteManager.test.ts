import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import {
  ClosedException,
  IsNilException,
  MalformedException,
  NoUserSession,
  NotAllowed,
} from 'core/utils/errors/$error';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { DBObjectStore } from 'core/utils/storage/database/adapter/DBObjectStore';
import { DBObjectStoreIndex } from 'core/utils/storage/database/adapter/DBObjectStoreIndex';
import { DBObjectStoresUser } from 'core/utils/storage/database/adapter/DBObjectStoresUser';
import { DBStorageUser } from 'core/utils/storage/database/adapter/DBStorageUser';
import { DBStorageCleaner } from 'core/utils/storage/database/adapter/DBStorageCleaner';
import type { Stored } from 'core/utils/storage/database/adapter/IDBManager';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { MemoryImages, testStorage } from 'core/utils/storage/testing/storage';

class Call extends Model {
  timestamp = '';
  url = '';
  options: Record<string, unknown> = {};
  body?: unknown = undefined;

  constructor(parameters?: Partial<Call>) {
    super(SerializerMapping.HTTPRequest);
    this.construct(parameters);
  }
}

const store = new DBObjectStore({
  name: 'calls',
  type: SerializerMapping.HTTPRequest,
  index: [new DBObjectStoreIndex({ name: 'reqId', path: 'options.$reqId' }), new DBObjectStoreIndex({ name: 'url' })],
});

class Calls extends DBStorageUser<Call> {
  constructor(user?: { id: number }) {
    super(store, user);
  }
}

/** The date of each call is one letter: paging only compares. */
const callsAt = (dates: string) => [...dates].map((timestamp, index) => new Call({ timestamp, url: `/${index}` }));

describe('a store of records', () => {
  let user: { id: number } | null;
  let images: MemoryImages;
  let log: { file: { info: ReturnType<typeof vi.fn> } };

  beforeEach(() => {
    DBObjectStoresUser['CALLS'] = store;
    user = { id: 7 };
    images = new MemoryImages();
    log = { file: { info: vi.fn() } };
    TestBed.configureTestingModule({ providers: testStorage({ user: () => user, images, log: log as never }) });
  });

  afterEach(() => {
    delete DBObjectStoresUser['CALLS'];
  });

  const logOut = () => {
    const hooks = TestBed.inject(HookService);
    hooks.execute(hooks.HOOK.LOGOUT);
  };

  it('gives a record back as it was, and leaves the one it was given alone', async () => {
    const body: Record<string, unknown> = { list: ['a', () => 1, 'b'], none: null, later: Promise.resolve() };
    body['self'] = body;
    const call = new Call({
      url: "/scans?name='; DROP TABLE calls; --",
      options: { $reqId: 'r1', offline: true },
      body,
    });
    const calls = new Calls();

    await calls.add(call);
    const read = (await calls.get(call))!;

    expect(read).toMatchObject({ $s: call.$s, timestamp: call.timestamp, url: call.url });
    expect(read.options).toEqual({ $reqId: 'r1', offline: true });
    expect(read.body).toEqual({ list: ['a', 'b'], none: null, self: read.body });
    expect(call.options['$reqId']).toBe('r1');
    expect(body['list']).toHaveLength(3);
  });

  it('finds records by hash, by index and in order, and only takes columns that exist', async () => {
    const calls = new Calls();
    const all = [...callsAt('bca'), new Call({ timestamp: 'd', options: { $reqId: 'x' } })];
    await calls.addBatch(all);
    const urls = async (filter: ConstructorParameters<typeof QueryFilter>[0]) =>
      (await calls.getAll(new QueryFilter(filter))).map(({ url }) => url);

    expect((await calls.get(all[1].$s.h))?.url).toBe('/1');
    expect((await calls.get(new QueryFilter({ where: { reqId: 'x' } })))?.$s).toEqual(all[3].$s);
    expect(await urls({ orderBy: { date: true }, limit: 2 })).toEqual(['', '/1']);
    expect(await urls({ where: { date: { $gte: 'b' }, url: { $like: '/%' } } })).toEqual(['/0', '/1']);
    expect(await urls({ where: { url: { $ni: ['/0', '/1', ''] } } })).toEqual(['/2']);
    await expect(urls({ orderBy: { 'date; DROP TABLE calls': true } })).rejects.toThrow(MalformedException);
    await expect(urls({ where: { body: 'x' } })).rejects.toThrow(MalformedException);
    expect(await calls.getSize()).toBe(4);
  });

  it('adds all records of a batch or none, and never one twice', async () => {
    const calls = new Calls();
    const [first, second, third] = callsAt('abc');
    await calls.add(second);
    await expect(calls.addBatch([first, second, third])).rejects.toThrow('UNIQUE constraint failed');
    expect(await calls.getSize()).toBe(1);

    await calls.addOrUpdateBatch([first, new Call({ ...second, url: '/new', body: 'new' }), third]);
    expect(await calls.getSize()).toBe(3);
    // What filters ask for keeps the value it was added with.
    expect(await calls.get(second)).toMatchObject({ url: '/1', body: 'new' });
  });

  it('updates a record without touching what filters ask for', async () => {
    const calls = new Calls();
    const call = new Call({ url: '/old' });
    await calls.add(call);
    await calls.update(Object.assign(call, { url: '/new', body: 'sent' }));
    expect(await calls.get(call)).toMatchObject({ url: '/old', body: 'sent' });
  });

  it('deletes what is meant, and nothing when the filter got lost', async () => {
    const calls = new Calls();
    const [first, second, third] = callsAt('abc');
    await calls.addBatch([first, second, third]);
    await calls.delete(first);
    await calls.delete(new QueryFilter({ where: { hash: { $in: [second.$s.h] } } }));
    await expect(calls.delete(undefined as never)).rejects.toThrow(IsNilException);
    for (const reqId of [undefined, { $lte: undefined }]) {
      await expect(calls.delete(new QueryFilter({ where: { reqId } }))).rejects.toThrow(MalformedException);
    }
    expect(await calls.getSize()).toBe(1);
    await calls.truncate();
    expect(await calls.getSize()).toBe(0);
  });

  it('refuses records of another class, and none at all', async () => {
    const calls = new Calls();
    const other = new DBObjectStoreIndex({ name: 'x' });
    await expect(calls.add(other as never)).rejects.toThrow(NotAllowed);
    await expect(calls.update(other as never)).rejects.toThrow(NotAllowed);
    await expect(calls.add(undefined as never)).rejects.toThrow(IsNilException);
    expect(await calls.getSize()).toBe(0);
  });

  it.each([
    { dates: 'aaab', limit: 1, descending: false, order: 'aaab' },
    { dates: 'caabbbbd', limit: 2, descending: false, order: 'aabbbbcd' },
    { dates: 'caabbbbd', limit: 3, descending: true, order: 'dcbbbbaa' },
    { dates: 'bbbbbbb', limit: 3, descending: true, order: 'bbbbbbb' },
  ])('pages $dates by $limit without missing or repeating a record', async ({ dates, limit, descending, order }) => {
    const calls = new Calls();
    await calls.addBatch(callsAt(dates));
    const read: Stored<Call>[] = [];
    const collect = (page: Stored<Call> | Stored<Call>[]) => void read.push(...[page].flat());
    await calls.iterate(collect, new QueryFilter({ orderBy: { date: descending }, limit }));

    expect(read.map(({ timestamp }) => timestamp).join('')).toBe(order);
    expect(new Set(read.map(({ url }) => url)).size).toBe(dates.length);
  });

  it('pages records without a date, too', async () => {
    const calls = new Calls();
    const undated = callsAt('abc').map((call) => Object.assign(call, { timestamp: undefined }));
    await calls.addBatch([...callsAt('d'), ...undated]);
    const read: (string | null)[] = [];
    await calls.iterate(({ timestamp }) => void read.push(timestamp));
    expect(read).toEqual([null, null, null, 'd']);
  });

  it('goes on paging while records come and go, until the reader has had enough', async () => {
    const calls = new Calls();
    await calls.addBatch(callsAt('abc'));
    const read: string[] = [];
    await calls.iterate(async (call) => {
      read.push(call.timestamp);
      await calls.delete(call);
      if (call.timestamp === 'a') await calls.addBatch(callsAt('bz'));
      return read.length < 4;
    });
    expect(read.join('')).toBe('abbc');
    expect(await calls.getSize()).toBe(1);
  });

  it('opens a database once, closes it at the logout, and gives nobody the records of another', async () => {
    const [calls, same] = [new Calls(), new Calls()];
    const call = new Call({ url: '/mine' });
    await Promise.all([calls.add(call), same.getSize()]);
    logOut();
    await expect(calls.getAll()).rejects.toThrow(ClosedException);
    await expect(same.add(new Call())).rejects.toThrow(ClosedException);
    user = null;
    expect(() => new Calls()).toThrow(NoUserSession);

    user = { id: 8 };
    expect(await new Calls().getSize()).toBe(0);
    expect((await new Calls({ id: 7 }).get(call))?.url).toBe('/mine');
    expect(log.file.info.mock.calls.map(([line]) => line as string)).toEqual([
      'SQLite database "7" opened.',
      'SQLite database "7" closed.',
      'SQLite database "8" opened.',
      'SQLite database "7" opened.',
    ]);
  });

  it('opens a database anew after an opening that failed', async () => {
    vi.spyOn(images, 'loadDatabase').mockRejectedValueOnce(new Error('busy'));
    const calls = new Calls();
    await expect(calls.getSize()).rejects.toThrow('busy');
    expect(await calls.getSize()).toBe(0);
    expect(await new Calls().getSize()).toBe(0);
  });

  it('finds the records again after a restart, unless all databases were deleted', async () => {
    await new Calls().add(new Call({ url: '/kept' }));
    await vi.waitFor(async () => expect(await images.loadDatabase('7')).toBeDefined());
    const restart = () => {
      TestBed.resetTestingModule();
      TestBed.configureTestingModule({ providers: testStorage({ user: () => user, images }) });
    };

    restart();
    expect((await new Calls().get())?.url).toBe('/kept');
    await TestBed.inject(DBStorageCleaner).clean();
    restart();
    expect(await new Calls().getSize()).toBe(0);
  });
});
