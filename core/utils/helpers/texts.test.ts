/*
 * Pins the edge cases of the text, number and path helpers, mostly as tables of input and expected
 * output. Mixed values are included on purpose, because many helpers accept any type and either
 * refuse what is not a text or hand it back unchanged.
 */
import * as _ from 'core/utils/_';

describe('Texts and numbers', () => {
  it('draws random texts of the length asked for', () => {
    expect(_.randomString()).toMatch(/^[0-9A-Za-z]{8}$/);
    // Zero is falsy, so it falls back to the default length of 8.
    expect(_.randomString(0)).toHaveLength(8);
    expect(_.randomString(5)).toHaveLength(5);
  });

  it('finds a part in texts only', () => {
    expect(_.containsString('Abc', 'B')).toBe(false);
    expect(_.containsString('Abc', 'B', true)).toBe(true);
    expect(_.containsString('Abc', '')).toBe(true);
    expect(_.containsString(123, 2)).toBe(false);
  });

  it('finds what stands between two markers', () => {
    expect(_.getFirstBetweenStrings('a|b|c|d', '|')).toBe('b');
    // The search for the end marker stops at the first "]", so the second one is left out.
    expect(_.getFirstBetweenStrings('x[1]]', '[', ']')).toBe('1');
    expect(_.getFirstBetweenStrings('a|b', '|')).toBeUndefined();
    expect(_.getFirstBetweenStrings('ab', '|')).toBeUndefined();
  });

  it('cleans texts and leaves everything else alone', () => {
    expect(_.normalizeWhitespaces('  a \n\t b ')).toBe('a b');
    expect(_.normalizeWhitespaces(undefined)).toBeUndefined();
    expect(_.replaceAll('a.b.c', '.', '-')).toBe('a-b-c');
    // The replacement is taken literally; `String.replace` would read "$&" as the matched text and
    // give "a.b".
    expect(_.replaceAll('a.b', 'b', '$&')).toBe('a.$&');
    expect(_.replaceAll('a.b.c', '.')).toBe('abc');
    // A tag may run over a line break, while a "<" without a later ">" stays.
    expect(_.stripOutHtml('1 <b\n>2</b> < 3')).toBe('1 2 < 3');
    expect(_.removeNonAsciiCharacters('Grün\u{1f600}\n')).toBe('Grn\n');
    for (const change of [_.stripOutHtml, _.removeNonAsciiCharacters]) expect(change(5)).toBe(5);
    expect(_.replaceAll(5, '5')).toBe(5);
  });

  // At 10 there is room for 5 characters and the 5 of the mark; at 9 the text is cut without a
  // mark.
  it.each([
    ['abcdefghijkl', 10, 'abcde[...]'],
    ['abcdefghij', 10, 'abcdefghij'],
    ['abcdefghijkl', 9, 'abcdefghi'],
    ['abcdefghijkl', 0, ''],
    ['abcdefghijkl', undefined, 'abcdefghijkl'],
  ])('cuts %s to %s characters', (text, max, cut) => {
    expect(_.trimString(text, max)).toBe(cut);
  });

  // 12 and 17 letters make 29, one more than the 28 left beside ", ", so the first name shrinks to
  // its initial. A last name of 40 letters keeps 21 before the mark, or 22 when the first name
  // leads, as "A. " is one character shorter than ", A.".
  it.each([
    [{ firstName: 'Anna', lastName: 'Berg' }, {}, 'Berg, Anna'],
    [{ firstName: 'Anna', lastName: 'Berg' }, { firstNameFirst: true }, 'Anna Berg'],
    [{ firstName: 'Anna', lastName: 'Berg' }, { shortFirstName: true }, 'Berg, A.'],
    [{ firstName: 'A'.repeat(12), lastName: 'B'.repeat(17) }, {}, `${'B'.repeat(17)}, A.`],
    [{ firstName: 'Anna', lastName: 'B'.repeat(40) }, {}, `${'B'.repeat(21)}[...], A.`],
    [{ firstName: 'Anna', lastName: 'B'.repeat(40) }, { firstNameFirst: true }, `A. ${'B'.repeat(22)}[...]`],
    [{ lastName: 'Berg', username: 'berg1' }, {}, 'Berg'],
    [{ username: 'u'.repeat(35) }, {}, `${'u'.repeat(25)}[...]`],
    [{ firstName: '', lastName: null }, {}, undefined],
    [undefined, {}, undefined],
  ])('writes the name of %j with %j', (user, options, name) => {
    expect(_.formatUserName(user, options)).toBe(name);
  });

  // The unit is chosen before rounding, so 999,999 bytes stay in kB and read as 1000.0. There is
  // no unit after YB, so 1e27 stays at 1000.0 too.
  it.each([
    [999, false, false, '999 B'],
    [1000, false, false, '1.0 kB'],
    [1024, true, false, '1.0 KiB'],
    [1536, true, true, '1.5KiB'],
    [999_999, false, false, '1000.0 kB'],
    [-2048, true, false, '-2.0 KiB'],
    [1e27, false, false, '1000.0 YB'],
  ])('writes %d bytes (iec %s, compact %s) as %s', (bytes, iec, compact, text) => {
    expect(_.humanReadableSize(bytes, iec, compact)).toBe(text);
  });

  it('tells what counts as true and as a number', () => {
    expect([true, 1, 'true', ' TRUE '].map(_.toBoolean)).not.toContain(false);
    expect(['1', 2, 'yes', 0, null, undefined].map(_.toBoolean)).not.toContain(true);
    expect([5, ' 12 ', '1.5', '-4', '1e3'].map(_.isNumeric)).not.toContain(false);
    expect(['', ' ', '12abc', true, null, undefined, Infinity, NaN, []].map(_.isNumeric)).not.toContain(true);
    expect([12.7, '12.7', -3.5, 'abc', undefined].map((value) => _.parseInt(value))).toEqual([
      12,
      12,
      -3,
      'abc',
      undefined,
    ]);
  });

  it('compares versions by number', () => {
    // Missing parts count as zero: "9.8" becomes 9, 08 and 00, the same number as "9.8.0".
    expect(['9.8.0', '8.1.0', '10.2.15', '9.8', 9].map(_.parseVersion)).toEqual([
      90800,
      80100,
      100215,
      90800,
      undefined,
    ]);
  });

  it('takes paths apart', () => {
    expect(['a.tar.gz', 'name', 'name.'].map(_.getFileEnding)).toEqual(['.gz', '', '']);
    // The name ends at its first dot, while the ending above begins at the last one.
    expect(_.getFileNameWithoutExtension('files/a.tar.gz')).toBe('a');
    expect(_.splitPath('a/b/c.txt')).toEqual({ root: 'a/b', name: 'c.txt' });
    expect(_.splitPath('c.txt')).toEqual({ root: '', name: 'c.txt' });
    expect(_.splitPath('a/b/')).toEqual({ root: 'a/b', name: '' });
  });
});
