// Unit tests of the app: `node tools/unit.js [folder or test file ...]`.
// With folders, only what their tests import is compiled and checked.
import { spawnSync } from 'node:child_process';
import { rmSync, writeFileSync } from 'node:fs';

const targets = process.argv.slice(2).map((path) => path.replace(/\/$/, ''));
const args = ['ng', 'test', '--no-watch'];
const narrow = `tsconfig.test.${process.pid}.json`;

if (targets.length) {
  const tests = targets.map((path) => (path.endsWith('.ts') ? path : `${path}/**/*.test.ts`));
  writeFileSync(
    narrow,
    JSON.stringify({ extends: './tsconfig.test.json', include: [...tests, 'core/testSetup.ts', 'core/**/*.d.ts'] }),
  );
  args.push(`--ts-config=${narrow}`, ...tests.map((glob) => `--include=${glob}`));
}
try {
  process.exitCode = spawnSync('npx', args, { stdio: 'inherit' }).status ?? 1;
} finally {
  if (targets.length) rmSync(narrow, { force: true });
}
