/*
 * Adds up the gzipped sizes of the .js files in the load list of the built manifest, each
 * compressed by itself, in kB of 1,000 bytes.
 */
import { readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { measure } from 'tests/bench/measure';

/** Without any line of ours, the libraries alone need 134 kB. */
measure('scripts', () => {
  const { load } = JSON.parse(readFileSync('dist/www/manifest.json', 'utf8')) as { load: string[] };
  const scripts = load.filter((file) => file.endsWith('.js'));
  const bytes = scripts.reduce((sum, file) => sum + gzipSync(readFileSync(`dist/www/${file}`)).length, 0);
  return Promise.resolve([{ what: 'Scripts loaded at the start (gzip)', value: bytes / 1000, unit: 'kB', aim: 600 }]);
});
