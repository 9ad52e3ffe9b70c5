import { TestBed } from '@angular/core/testing';
import { MalformedException, NotFound } from 'core/utils/errors/$error';
import { Model } from 'core/utils/model/Model';
import { registerModels } from 'core/utils/model/modelRegistry';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { Session } from 'core/utils/storage/session/Session';
import { SessionIndexedStorage } from 'core/utils/storage/session/SessionIndexedStorage';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { testStorage } from 'core/utils/storage/testing/storage';

class Tag extends Model {
  id = 0;
  name = '';
  position: string | null = 'unknown';
  settings: { sound: string | null; levels?: number } = { sound: 'beep', levels: 3 };
  zone?: Zone = undefined;
  timestamp = '';

  constructor(parameters?: Partial<Tag>, serialized?: boolean) {
    super(SerializerMapping.Tag);
    this.construct(parameters, serialized);
  }
}

class Zone extends Model {
  id?: number = undefined;
  name: string | null = 'Zone';
  checkpoints: Tag[] = [];
  _cases: Record<string, unknown> = {};

  constructor(parameters?: Partial<Zone>, serialized?: boolean) {
    super(SerializerMapping.Zone);
    this.construct(parameters, serialized);
  }
}

const tags = (count: number) => Array.from({ length: count }, (_, id) => new Tag({ id, name: `Tag ${id}` }));

describe('the stored session', () => {
  let serializer: SessionSerializer;

  beforeEach(() => {
    registerModels({ Tag, Zone });
    TestBed.configureTestingModule({ providers: testStorage() });
    serializer = TestBed.inject(SessionSerializer);
  });

  const rows = async () =>
    (await TestBed.inject(SessionIndexedStorage).getAll()).map(({ $s, type, path }) => ({ hash: $s.h, type, path }));
  const roots = async (slice: string) => (await rows()).filter(({ type, path }) => type === slice && path === 'r');

  it('brings back one instance for each model, across slices and in cycles', async () => {
    const tag = new Tag({ id: 1, timestamp: '2026-01-01T00:00:00.000Z' });
    const zone = new Zone({ id: 7, checkpoints: [tag, new Tag({ id: 2 })], _cases: { incident: { checkpoint: tag } } });
    tag.zone = zone;
    await serializer.save('zone', zone);
    await serializer.save('checkpoint', { last: tag });
    await serializer.save('beacons', null);

    const pool = await serializer.load();
    const restored = pool['zone'] as Zone;
    const [first, second] = restored.checkpoints;

    expect(restored).toBeInstanceOf(Zone);
    expect(restored.$s).toEqual(zone.$s);
    expect(first).toBeInstanceOf(Tag);
    expect([first.id, first.timestamp, second.id]).toEqual([1, '2026-01-01T00:00:00.000Z', 2]);
    expect(first.zone).toBe(restored);
    expect(restored._cases['incident']).toEqual({ checkpoint: first });
    expect((pool['checkpoint'] as { last: Tag }).last).toBe(first);
    expect(pool['beacons']).toBeNull();
    expect(tag.zone).toBe(zone);
  });

  it('keeps a field empty that was emptied, also inside a record, and leaves out what is as the class begins', async () => {
    const tag = new Tag({ name: '', position: null, settings: { sound: null } });
    await serializer.save('zone', new Zone({ name: null, checkpoints: [tag, new Tag()] }));
    const row = await TestBed.inject(SessionIndexedStorage).get(tag.$s.h);
    expect(Object.keys(row!.data as object).sort()).toEqual(['$s', 'position', 'settings', 'timestamp']);

    const restored = (await serializer.load())['zone'] as Zone;
    expect(restored.name).toBeNull();
    expect(restored.checkpoints[0]).toMatchObject({ name: '', position: null, settings: { sound: null, levels: 3 } });
    expect(restored.checkpoints[1]).toMatchObject({ position: 'unknown', settings: { sound: 'beep', levels: 3 } });
  });

  it('ends with one root row and the last value, however writes overlap', async () => {
    const zone = new Zone({ id: 1, checkpoints: tags(3) });
    const writes = [serializer.save('zone', zone), serializer.save('zone', zone)];
    zone.id = 2;
    writes.push(serializer.update('zone', 'id', zone), serializer.unset('zone'));
    zone.id = 3;
    writes.push(serializer.save('zone', zone), serializer.update('zone', 'name', zone), serializer.save('zone', zone));
    zone.id = 4;
    zone.checkpoints.pop();
    writes.push(serializer.update('zone', 'id', zone), serializer.save('zone', zone));
    await Promise.all(writes);

    expect(await roots('zone')).toHaveLength(1);
    expect(await rows()).toHaveLength(3);
    expect((await serializer.load())['zone']).toMatchObject({ id: 4, checkpoints: [{ id: 0 }, { id: 1 }] });

    await Promise.all([serializer.save('zone', zone), serializer.unset()]);
    expect(await rows()).toEqual([]);
  });

  it('updates the place of a path, and the models new there', async () => {
    const zone = new Zone({ id: 1, checkpoints: tags(1) });
    await serializer.update('zone', 'id', zone);
    expect(await rows()).toEqual([]);
    await serializer.save('zone', zone);

    const incident = new Tag({ id: 50 });
    Object.assign(zone, { id: 2, name: 'not updated', _cases: { incident, note: 'new' } });
    zone.checkpoints[0].name = 'not updated';
    await serializer.update('zone', '_cases', zone);
    const restored = (await serializer.load())['zone'] as Zone;
    expect(restored).toMatchObject({ id: 1, name: 'Zone', _cases: { incident: { id: 50 }, note: 'new' } });
    expect(restored.checkpoints[0].name).toBe('Tag 0');

    // The path leads through a model with a row of its own.
    incident.settings.sound = 'horn';
    await serializer.update('zone', '_cases.incident.settings', zone);
    const [checkpoint] = zone.checkpoints;
    Object.assign(incident, { checkpoint });
    checkpoint.name = 'updated';
    await serializer.update('zone', '_cases.incident.checkpoint', zone);
    delete zone._cases['note'];
    await serializer.update('zone', '_cases.note', zone);
    const { _cases, checkpoints } = (await serializer.load())['zone'] as Zone;
    expect(_cases).toEqual({ incident: expect.objectContaining({ settings: { sound: 'horn', levels: 3 } }) as Tag });
    expect(checkpoints[0].name).toBe('updated');
  });

  it('updates single models, the top one too', async () => {
    const zone = new Zone({ checkpoints: tags(2) });
    await serializer.save('zone', zone);
    const [first, second] = zone.checkpoints;
    first.name = 'renamed';
    first.zone = zone;
    second.name = 'renamed';
    zone.id = 9;
    await serializer.updateModel('zone', first);
    await serializer.updateModel('zone', second, true);
    await serializer.updateModel('zone', zone, true);
    const restored = (await serializer.load())['zone'] as Zone;
    expect(restored).toMatchObject({ id: 9, checkpoints: [{ name: 'renamed' }, { name: 'renamed' }] });
    expect(restored.checkpoints[0].zone).toBe(restored);

    await expect(serializer.updateModel('zone', new Tag())).rejects.toThrow(NotFound);
    await expect(serializer.updateModel('zone', {} as Tag)).rejects.toThrow(MalformedException);
  });

  it('keeps a model as long as one slice holds it, also after a restart', async () => {
    const [tag] = tags(1);
    await serializer.save('zone', new Zone({ checkpoints: [tag] }));
    await serializer.save('checkpoint', { last: tag });
    await serializer.load();
    await serializer.save('zone', new Zone());
    expect(await serializer.load()).toMatchObject({ checkpoint: { last: { id: 0, name: 'Tag 0' } } });
    await serializer.unset('zone');
    expect(await serializer.load()).toMatchObject({ checkpoint: { last: { id: 0, name: 'Tag 0' } } });
    await serializer.save('checkpoint', {});
    await serializer.save('zone', new Zone());
    expect(await rows()).toHaveLength(2);
  });

  it('can be restored at any moment of a write', async () => {
    const zone = new Zone({ id: 1, checkpoints: tags(120) });
    await serializer.save('zone', zone);
    const store = TestBed.inject(SessionIndexedStorage);
    const write = store.addOrUpdateBatch.bind(store);
    const sizes: number[] = [];
    vi.spyOn(store, 'addOrUpdateBatch').mockImplementation(async (pieces) => {
      if (sizes.length === 2) throw new Error('killed');
      sizes.push(pieces.length);
      await write(pieces);
    });
    zone.checkpoints = tags(120);
    await expect(serializer.save('zone', zone)).rejects.toThrow('killed');
    expect(sizes).toEqual([50, 50]);

    vi.restoreAllMocks();
    const afterRestart = TestBed.inject(SessionSerializer);
    expect(((await afterRestart.load())['zone'] as Zone).checkpoints.map(({ id }) => id)).toEqual(
      tags(120).map(({ id }) => id),
    );
    await serializer.save('zone', zone);
    expect(await rows()).toHaveLength(121);
  });

  it('has one row for each slice also when the phone dies while it tidies up after a restart', async () => {
    const zone = new Zone({ id: 1, checkpoints: tags(1200) });
    await serializer.save('zone', zone);
    await serializer.load();
    const remove = vi.spyOn(TestBed.inject(SessionIndexedStorage), 'delete');
    remove.mockRejectedValueOnce(new Error('killed'));
    Object.assign(zone, { id: 2, checkpoints: [] });
    await expect(serializer.save('zone', zone)).rejects.toThrow('killed');
    expect(await roots('zone')).toHaveLength(1);
    expect((await serializer.load())['zone']).toMatchObject({ id: 2, checkpoints: [] });

    await serializer.save('zone', zone);
    expect(await rows()).toHaveLength(1);
    // More is refused by the databases of older phones.
    const sizes = remove.mock.calls.map(([filter]) => (filter as QueryFilter).build().values.length);
    expect(Math.max(...sizes)).toBeLessThan(1000);
  });

  it('can be read without the rows that are damaged', async () => {
    const [tag, broken] = tags(2);
    await serializer.save('zone', new Zone({ id: 7, checkpoints: [tag], _cases: { incident: broken } }));
    const storage = TestBed.inject(SessionIndexedStorage);
    const row = await storage.get(broken.$s.h);
    await storage.update({ ...row!, data: undefined });
    await expect(serializer.load()).rejects.toBeInstanceOf(MalformedException);
    const readable = { zone: { id: 7, checkpoints: [{ name: 'Tag 0' }] } };
    expect(await serializer.read()).toMatchObject(readable);

    const tooLarge = new Error('Row too big to fit into the window');
    const get = storage.get.bind(storage);
    vi.spyOn(storage, 'getAll').mockRejectedValue(tooLarge);
    vi.spyOn(storage, 'get').mockImplementation((hash) =>
      hash === broken.$s.h ? Promise.reject(tooLarge) : get(hash),
    );
    expect(await serializer.read()).toMatchObject(readable);
  });

  it('keeps nobody waiting for a database that has fallen silent, and is complete when it answers again', async () => {
    const pool = { zone: new Zone({ id: 1 }), device: { id: 1 }, beacons: ['first'] };
    TestBed.inject(Session).set(pool);
    await serializer.save('memos', [1]);
    const storage = TestBed.inject(SessionIndexedStorage);
    const limits: (() => void)[] = [];
    const silence = () => new Promise<never>((_, reject) => limits.push(() => reject(NO_ANSWER)));
    const silenced = (['addOrUpdateBatch', 'delete', 'getSize'] as const).map((method) =>
      vi.spyOn(storage, method).mockImplementation(silence),
    );
    const outcomes = (changes: Promise<void>[]) =>
      Promise.all(changes.map((change) => change.catch((reason: unknown) => reason)));

    const first = outcomes([
      serializer.save('zone', pool.zone),
      serializer.save('device', 1),
      serializer.unset('memos'),
    ]);
    await vi.waitFor(() => expect(limits).toHaveLength(1));
    limits[0]();
    expect(await first).toEqual([NO_ANSWER, NO_ANSWER, NO_ANSWER]);
    expect(await outcomes([serializer.save('beacons', [])])).toEqual([NO_ANSWER]);
    expect(limits).toHaveLength(2); // only one question, whether it answers again

    for (const spy of silenced) spy.mockRestore();
    limits[1]();
    await vi.waitFor(async () => expect(Object.keys(await serializer.read()).sort()).toEqual(Object.keys(pool).sort()));
    expect(await serializer.read()).toMatchObject({ zone: { id: 1 }, device: { id: 1 }, beacons: ['first'] });
  });

  it('is one only with more than two rows', async () => {
    await serializer.save('zone', new Zone({ checkpoints: tags(1) }));
    expect(await serializer.hasSession()).toBe(false);
    await serializer.save('device', { id: 1 });
    expect(await serializer.hasSession()).toBe(true);
  });
});
