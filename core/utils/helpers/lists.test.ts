import * as _ from 'core/utils/_';

describe('Lists and records', () => {
  it('changes lists in place, so that everybody who holds them sees it', () => {
    const list = [1, 2];
    expect(_.insert(list, 0)).toBe(list);
    _.insert(list, 9, 2);
    expect(list).toEqual([0, 1, 9, 2]);
    _.removeEntry(list, 2);
    for (const position of [7, -1]) _.removeEntry(list, position);
    expect(list).toEqual([0, 1, 2]);
    expect(_.override(list, [5, 6])).toBe(list);
    expect(_.override(list, list)).toEqual([5, 6]);
    expect(_.override(list, null)).toBeUndefined();
    expect(_.clear(list)).toBe(list);
    expect(list).toEqual([]);
  });

  it('sorts numbers from the highest down', () => {
    expect(_.numericalSort([10, 50, 30])).toEqual([50, 30, 10]);
  });

  it('finds by number, numeric text or record, and never a text by a number', () => {
    const [text, number] = [{ id: '7' }, { id: 7 }];
    const list: { id: unknown }[] = [text, number];
    expect(_.findById(list, 7)).toBe(number);
    expect(_.findById(list, '7')).toBe(number);
    expect(_.findById(list, { id: '7' })).toBe(text);
    expect(_.findById(null, undefined)).toBeUndefined();
    expect(_.findById([], 7)).toBeUndefined();
    for (const wanted of ['gate', undefined, {}]) expect(() => _.findById(list, wanted)).toThrow('objToFind is nil');
  });

  it('completes what is null or not set, at every depth', () => {
    const target = { zero: 0, empty: null, nested: { a: '' } };
    expect(_.defaultsWithNull(target, { zero: 1, empty: 2, nested: { a: 'x', b: 3 }, added: 4 })).toBe(target);
    expect(target).toEqual({ zero: 0, empty: 2, nested: { a: '', b: 3 }, added: 4 });
  });

  it('renames a key', () => {
    expect(_.rename({ a: 1 }, 'a', 'b')).toEqual({ b: 1 });
    expect(_.rename({ a: 1 }, 'a', 'a')).toEqual({ a: 1 });
    expect(_.rename({ a: 1 }, 'x', 'b')).toEqual({ a: 1 });
  });

  it('keeps the first of each id', () => {
    expect(_.removeDuplicatesById([{ id: 5, n: 1 }, { id: '5' }, { id: 5, n: 2 }, {}, {}])).toEqual([
      { id: 5, n: 1 },
      { id: '5' },
      {},
    ]);
  });

  it('searches a tree in order, past cycles and the links back', () => {
    const task = { type: 'task', tasks: [{ type: 'task' }] } as Record<string, unknown>;
    task['self'] = task;
    task['parent'] = { type: 'task' };
    const found = _.searchTree(
      [{ children: [0, task] }],
      (value) => (value as { type?: string } | null)?.type === 'task',
    );
    expect(found.map(({ path }) => _.getPath(path))).toEqual(['[0].children[1]', '[0].children[1].tasks[0]']);
    expect(found[0].value).toBe(task);
  });

  it('writes paths without their last keys', () => {
    const keys = ['0', 'children', '1', 'tasks', '2'];
    expect([0, 2, 4, 9].map((pop) => _.getPath(keys, pop))).toEqual([
      '[0].children[1].tasks[2]',
      '[0].children[1]',
      '[0]',
      '',
    ]);
  });

  it('takes out what cannot be stored', () => {
    const record: Record<string, unknown> = { n: 1, f: () => 1, p: Promise.resolve(), list: [1, () => 2, 3] };
    record['self'] = record;
    _.removeNonPersistable(record);
    expect(Object.keys(record)).toEqual(['n', 'list']);
    expect(record['list']).toHaveLength(3);
    expect(Object.keys(record['list'] as object)).toEqual(['0', '2']);
  });
});
