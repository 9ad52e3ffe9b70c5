// `npm test`: everything that proves the app, from lint to a real browser. Ends with "N passed, N failed".
import { spawnSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { installChromium, installPackages } from './install.js';

installPackages();
process.env.CHROMIUM = await installChromium();

const REPORTS = 'dist/reports';
rmSync(REPORTS, { recursive: true, force: true });
mkdirSync(REPORTS, { recursive: true });

let passed = 0;
let failed = 0;
const triedAgain = [];

function step(title, command, args) {
  const start = Date.now();
  console.log(`\n== ${title}`);
  const ok = spawnSync(command, args, { stdio: 'inherit' }).status === 0;
  console.log(`== ${title}: ${ok ? 'good' : 'FAILED'} (${Math.round((Date.now() - start) / 1000)} s)`);
  return ok;
}

/** A step without tests of its own counts only when it fails. */
function check(title, command, ...args) {
  if (!step(title, command, args)) failed++;
}

function tests(title, report, command, ...args) {
  const ok = step(title, command, args);
  try {
    const result = JSON.parse(readFileSync(`${REPORTS}/${report}.json`, 'utf8'));
    passed += result.numPassedTests;
    // A file that does not even load has no failed test.
    failed += Math.max(result.numFailedTests, ok ? 0 : 1);
    // The failures of its earlier tries stay with a test that has passed in the end.
    const all = result.testResults.flatMap(({ assertionResults }) => assertionResults);
    triedAgain.push(...all.filter(({ status, failureMessages }) => status === 'passed' && failureMessages.length));
  } catch {
    failed++;
  }
}

const firstLine = (text) => String(text).split('\n')[0];

check('Format', 'npx', 'prettier', '--check', '--log-level=warn', '.');
check('Lint', 'npx', 'eslint', '.');
check('Types', 'npx', 'tsc', '--noEmit');
tests(
  'Unit tests',
  'unit',
  'npx',
  'ng',
  'test',
  '--no-watch',
  '--reporters=json',
  '--reporters=default',
  `--output-file=${REPORTS}/unit.json`,
);
check('Build', process.execPath, 'tools/build.js');
tests(
  'End-to-end tests',
  'end',
  'npx',
  'vitest',
  'run',
  '--reporter=default',
  '--reporter=json',
  `--outputFile=${REPORTS}/end.json`,
);

if (triedAgain.length) console.log('\nPassed only when they were tried again:');
for (const { fullName, failureMessages } of triedAgain) console.log(`- ${fullName}: ${firstLine(failureMessages[0])}`);
console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
