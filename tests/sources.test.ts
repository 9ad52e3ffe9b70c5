/*
 * Reads the app's own source as text and compares what the code declares with the lists and tables
 * that have to name it. `findAll` turns a pattern into names with file and line, so a failing test
 * prints the places to look at. Every test also demands a minimum number of finds, because a
 * pattern that no longer matches anything would otherwise pass with an empty list. Paths are
 * relative, so the tests must run from the project's root.
 */
import { readFileSync, readdirSync } from 'node:fs';
import { expect, it } from 'vitest';
import { LanguageEnglish } from 'core/utils/translation/LanguageEnglish';

// What no compiler sees: it fails only at work, and then hardly says where.

const read = (file: string) => readFileSync(file, 'utf8');
const sources = readdirSync('core', { recursive: true, encoding: 'utf8' })
  .filter((name) => /\.(ts|html)$/.test(name) && !name.endsWith('.test.ts'))
  .map((name) => ({ file: `core/${name}`, text: read(`core/${name}`) }));

/** What the pattern's first group finds, by name, with its place. */
function findAll(pattern: RegExp): { name: string; place: string }[] {
  // The pattern needs the `g` flag, without which `matchAll` throws.
  return sources.flatMap(({ file, text }) =>
    [...text.matchAll(pattern)].map(({ 1: name, index }) => {
      return { name, place: `${file}:${text.slice(0, index).split('\n').length} ${name}` };
    }),
  );
}

it('every stored class stands in core/start/models.ts: it can be rebuilt after a restart', () => {
  const stored = findAll(/super\(SerializerMapping\.(\w+)/g);
  const list = read('core/start/models.ts').split('registerModels({')[1];
  // Only a name that stands alone on an indented line with a comma after it counts as registered.
  const registered = [...list.matchAll(/^ +(\w+),$/gm)].map(([, name]) => name);
  expect(stored.length).toBeGreaterThan(50);
  expect(stored.filter(({ name }) => !registered.includes(name)).map(({ place }) => place)).toEqual([]);
});

it('every record of a user stands in core/utils/storage/recordCopies.ts, unless a kill may take it', () => {
  const MAY_GO = ['task_history', 'unsent'];
  // `[^]` also matches line breaks, and the lazy `*?` stops at the first `super('...')` after the
  // class head.
  const records = findAll(/extends (?:LocalStorageUser|UserListStorage|DraftStorage)\b[^]*?super\('(\w+)'/g);
  const copied = read('core/utils/storage/recordCopies.ts').match(/\w+/g)!;
  expect(records.length).toBeGreaterThan(8);
  expect(records.filter(({ name }) => ![...copied, ...MAY_GO].includes(name)).map(({ place }) => place)).toEqual([]);
});

it('every start-up step stands in core/start/startup.ts', () => {
  // The inner lookahead keeps the match within one comment, so a function further down is not
  // taken for the step.
  const steps = findAll(/\/\*\* Start-up step(?:(?!\*\/)[^])*\*\/\nexport (?:async )?function (\w+)/g);
  const list = read('core/start/startup.ts').split('startupSteps')[1];
  expect(steps.length).toBeGreaterThan(50);
  // The space and the comma demand the whole name: `load` is not found in ` preload,`.
  expect(steps.filter(({ name }) => !list.includes(` ${name},`)).map(({ place }) => place)).toEqual([]);
});

it('every text that a screen or service names by its key is in the tables', () => {
  const named = [
    ...findAll(/'([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)'\)? \| (?:translate|label)\b/g),
    ...findAll(/\b(?:\w+I18n|label|title|text|type)(?:: |=)['"]([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)['"]/g),
    ...findAll(/\b(?:show\w*Toast|translate|label|show)\('([A-Z][A-Z0-9]*(?:_[A-Z0-9]+)+)'/g),
  ];
  expect(named.length).toBeGreaterThan(500);
  expect(named.filter(({ name }) => !(name in LanguageEnglish)).map(({ place }) => place)).toEqual([]);
});

it('no service needs itself: one of the circle must look the next up late, with `service(X)`', () => {
  const answers = new Map(
    [...read('core/start/tokens.ts').matchAll(/provide: (\w+), useExisting: (\w+)/g)].map(([, token, name]) => [
      token,
      name,
    ]),
  );
  const needs = new Map<string, string[]>();
  for (const { text } of sources) {
    for (const source of text.split(/^(?=(?:export )?(?:abstract )?class )/m)) {
      const [, name, base] = /^(?:export )?(?:abstract )?class (\w+)(?:<.*>)?(?: extends (\w+))?/.exec(source) ?? [];
      if (!name) continue;
      // Only fields that use `inject` count. A late `service(X)` does not match, which is how it
      // opens a circle.
      const injected = [...source.matchAll(/^ {2}[^/ ].* = .*\binject(?:<.*>)?\((\w+)\)/gm)].map(([, one]) => one);
      // `base` is undefined for a class that extends nothing; `follow` finds no needs for it and
      // turns back.
      needs.set(name, [base, ...injected.map((one) => answers.get(one) ?? one)]);
    }
  }

  const circles: string[] = [];
  const done = new Set<string>();
  const follow = (name: string, way: string[]) => {
    // With the way A, B, C and the name B this notes `B > C > B`. It has to come before the look
    // into `done`, where B already stands.
    if (way.includes(name)) circles.push([...way.slice(way.indexOf(name)), name].join(' > '));
    if (done.has(name)) return;
    done.add(name);
    for (const next of needs.get(name) ?? []) follow(next, [...way, name]);
  };
  for (const name of needs.keys()) follow(name, []);
  expect(needs.size).toBeGreaterThan(500);
  expect(circles).toEqual([]);
});
