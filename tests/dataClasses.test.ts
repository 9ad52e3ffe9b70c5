/*
 * Reads the sources under core as text and compares two lists taken from them: the names passed to
 * super(SerializerMapping.…) and the names registered in core/start/models.ts.
 */
import { readFileSync, readdirSync } from 'node:fs';
import { expect, it } from 'vitest';

it('every stored class can be rebuilt after a restart', () => {
  const files = readdirSync('core', { recursive: true, encoding: 'utf8' }).filter(
    (name) => name.endsWith('.ts') && !name.endsWith('.test.ts'),
  );
  const sources = files.map((name) => readFileSync(`core/${name}`, 'utf8'));
  const stored = sources.flatMap((source) =>
    [...source.matchAll(/super\(SerializerMapping\.(\w+)/g)].map(([, name]) => name),
  );
  const list = readFileSync('core/start/models.ts', 'utf8').split('registerModels({')[1];
  const registered = [...list.matchAll(/^ +(\w+),$/gm)].map(([, name]) => name);
  // An empty list would pass the check below, so a pattern that stops matching has to fail here.
  expect(stored.length).toBeGreaterThan(50);
  expect(stored.filter((name) => !registered.includes(name))).toEqual([]);
});
