/*
 * Runs tools/build.js in a child process to check that it builds when started and does nothing
 * when imported, judged by exit code and error output. Each case gets a temporary folder, removed
 * afterwards.
 */
import { spawnSync } from 'node:child_process';
import { cpSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';

let folder: string;

/** The tools without the sources of the app: the build fails as soon as it begins. */
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'Büro 1 '));
  cpSync('tools', join(folder, 'tools'), { recursive: true });
  for (const name of ['package.json', 'node_modules']) symlinkSync(resolve(name), join(folder, name));
  // Node resolves the link for the module's address but leaves it in argv, so the two paths differ
  // until realpathSync.
  symlinkSync(join(folder, 'tools'), join(folder, 'link'));
});
afterEach(() => rmSync(folder, { recursive: true }));

it.each([
  { what: 'started', args: ['tools/build.js'], builds: true },
  { what: 'started over a link', args: ['link/build.js'], builds: true },
  { what: 'imported', args: ['--eval', "import('./tools/build.js')"], builds: false },
  { what: 'imported with an argument', args: ['--eval', "import('./tools/build.js')", 'fast'], builds: false },
])('$what in a folder with a blank and an umlaut, the build begins: $builds', ({ args, builds }) => {
  const { status, stderr } = spawnSync(process.execPath, args, { cwd: folder, encoding: 'utf8' });
  // core is the first of SOURCES, so statSync fails on it and names it; a mere import ends with 0.
  expect([status, stderr.includes("'core'")]).toEqual(builds ? [1, true] : [0, false]);
});
