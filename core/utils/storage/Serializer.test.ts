import { TestBed } from '@angular/core/testing';
import { Model } from 'core/utils/model/Model';
import { registerModels } from 'core/utils/model/modelRegistry';
import { Serializer } from 'core/utils/storage/Serializer';
import { LOG } from 'core/utils/tokens/LOG';

class Folder extends Model {
  name = '';
  parent?: Folder;
  children: unknown[] = [];

  constructor(parameters?: Partial<Folder>, serialized?: boolean) {
    super(6);
    this.construct(parameters, serialized);
  }
}

describe('The serializer', () => {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() };
  let serializer: Serializer;

  beforeEach(() => {
    vi.clearAllMocks();
    registerModels({ File: Folder });
    TestBed.configureTestingModule({ providers: [{ provide: LOG, useValue: log }] });
    serializer = TestBed.inject(Serializer);
  });

  const stored = (hash: string, fields: object = {}) => ({ $s: { h: hash, n: 6 }, ...fields });

  it.each([6, '6', 'File'])('finds a class by %j', (key) => {
    expect(serializer.getClass(key)).toBe(Folder);
  });

  it('builds an instance from its record, once', () => {
    const folder = serializer.inject(stored('aaaaa', { name: 'Keys' }));
    expect(folder).toBeInstanceOf(Folder);
    expect(folder).toMatchObject({ name: 'Keys', $s: { h: 'aaaaa', n: 6 } });
    expect(serializer.inject(folder)).toBe(folder);
  });

  it.each([null, undefined, 'text', { a: 1 }, { $s: { h: 'aaaaa' } }])('gives %j back as it is', (value) => {
    expect(serializer.inject(value)).toBe(value);
  });

  it('logs a record of an unknown class and leaves null in its place', () => {
    expect(serializer.deserialize([{ $s: { h: 'aaaaa', n: 57 } }])).toEqual([null]);
    expect(log.error.mock.calls[0][0]).toBe('Can not inject: 57');
  });

  it('makes one shared instance of all records of a hash, a bare link included', () => {
    const list = [{ $s: { h: 'aaaaa' } }, stored('aaaaa', { name: 'Keys' }), { nested: stored('aaaaa') }];
    const [, second, third] = serializer.deserialize(list) as [unknown, Folder, { nested: Folder }];
    expect(second).toBeInstanceOf(Folder);
    expect(second.name).toBe('Keys');
    expect(third.nested).toBe(second);
  });

  it.each(['the value itself', 'a value inside'])('closes a cycle through %s', (place) => {
    const children: unknown[] = [];
    const parent = stored('aaaaa', { children });
    children.push(stored('bbbbb', { parent }));
    const folder = (
      place === 'a value inside'
        ? (serializer.deserialize({ parent }) as { parent: Folder }).parent
        : serializer.deserialize(parent)
    ) as Folder;
    const [child] = folder.children as Folder[];
    expect(folder).toBeInstanceOf(Folder);
    expect(child).toBeInstanceOf(Folder);
    expect(child.parent).toBe(folder);
  });

  it('builds a single record held by two fields only once', () => {
    const shared = stored('ccccc');
    const { left, right } = serializer.deserialize({ left: shared, right: shared }) as Record<string, unknown>;
    expect(left).toBeInstanceOf(Folder);
    expect(right).toBe(left);
  });
});
