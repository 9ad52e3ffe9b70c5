import { checkSet, filesOf, hasFailedLately } from 'core/utils/update/StartupManifest';

const DAY_MS = 24 * 60 * 60 * 1000;

describe('The manifest of a set', () => {
  const set = (filename: string, load = [filename]) => ({ files: { 1: { filename, version: 'a' } }, load });

  it.each(['js/app.js', 'icons/map pin.svg', 'css/größe.css'])('may have the file %s', (filename) => {
    expect(() => checkSet(set(filename))).not.toThrow();
  });

  it.each(['../app.js', 'js/../../app.js', 'js/../app.js', '/app.js', '//evil.example/app.js', '%2e%2e/app.js'])(
    'cannot write the file %s',
    (filename) => expect(() => checkSet(set(filename))).toThrow('Not a file of a set'),
  );

  it.each([[['js/app.js', '../files/photo.js']], [['js/other.js']], [[]], [['']]])(
    'cannot load %j, which nobody has checked',
    (load) => expect(() => checkSet(set('js/app.js', load))).toThrow('Nothing checked to load'),
  );

  it('lists its files in the order of their numbers', () => {
    const file = (filename: string) => ({ filename, version: '' });
    const files = { 10: file('c'), 2: file('b'), 1: file('a') };
    expect(filesOf({ files }).map(({ filename }) => filename)).toEqual(['a', 'b', 'c']);
    expect(filesOf({})).toEqual([]);
  });

  it('is tried again a day after it did not start, and another one at once', () => {
    const failAt = (time: number) => localStorage.setItem('manifestFailed', JSON.stringify({ version: 'a', time }));
    failAt(Date.now() - DAY_MS / 2);
    expect([hasFailedLately({ version: 'a' }), hasFailedLately({ version: 'b' })]).toEqual([true, false]);
    failAt(Date.now() - DAY_MS);
    expect(hasFailedLately({ version: 'a' })).toBe(false);
    localStorage.clear();
  });
});
