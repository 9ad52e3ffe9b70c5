/*
 * Checks that models are matched by the hash in `$s.h`, compared by content and known by their
 * type number. The tests share two Progress instances with different hashes and a copy that keeps
 * the hash of the first.
 */
import * as _ from 'core/utils/_';
import { Progress } from 'core/utils/model/Progress';

describe('Models', () => {
  const [first, second] = [new Progress({ done: 1 }), new Progress({ done: 2 })];
  const copy = new Progress({ ...first });

  it('are the same when they have the same hash', () => {
    expect(_.findInstance([second, first], copy)).toBe(first);
    expect(_.findInstance([first], first.$s.h)).toBe(first);
    // Without a hash the search ends at once, so it cannot match items that lack one too.
    expect(_.findInstance([first], {})).toBeUndefined();
    expect(_.containsModel([first], copy)).toBe(true);
    expect(_.containsModel([first], second)).toBe(false);
    expect(_.containsModel(null, first)).toBe(false);
    expect(_.removeDuplicatesByHash([first, copy, second])).toEqual([first, second]);
  });

  it('leave a list as a new list', () => {
    const list = [first, second, copy];
    // `copy` goes along with `first`, because both carry the same hash.
    expect(_.removeInstance(list, first)).toEqual([second]);
    expect(list).toHaveLength(3);
    expect(_.removeInstance(null, first)).toEqual([]);
    expect(() => _.removeInstance(list, {})).toThrow('Not a model');
  });

  it('are equal by content', () => {
    const same = { ...second, $s: first.$s, timestamp: 'now', refresh: () => 1 };
    expect(_.equalsModel(second, same)).toBe(true);
    // A key that holds undefined still counts as content.
    expect(_.equalsModel(second, { ...second, extra: undefined })).toBe(false);
    expect(_.equalsModel(first, second)).toBe(false);
  });

  it('are found anywhere in a value, and known by their type', () => {
    expect(_.containsModelDeep({ a: [{ b: first }] })).toBe(true);
    expect([null, 'text', { a: [1] }].map(_.containsModelDeep)).not.toContain(true);
    expect(_.instanceOf({ ...first }, 'Progress')).toBe(true);
    // A number is compared with `$s.n` directly; only a name goes through SerializerMapping.
    expect(_.instanceOf(first, 29)).toBe(false);
    expect(_.instanceOf(undefined, 'Progress')).toBe(false);
  });
});
