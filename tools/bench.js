// `npm run bench`: measures the production build and prints one table. One measurement a file, in `tests/bench/`.
import { installChromium, installPackages } from './install.js';

/** In the order of the table. */
const MEASUREMENTS = [
  'scripts',
  'start',
  'screens',
  'lists',
  'keys',
  'storage',
  'queue',
  'login',
  'site',
  'scan',
  'idle',
  'beacons',
  'tour',
  'jobs',
  'nodes',
  'shift',
  'administration',
];

installPackages();
process.env.CHROMIUM = await installChromium();
console.log('Building …');
const { buildAll } = await import('./build.js');
await buildAll();

console.log('Measuring …');
const { startVitest } = await import('vitest/node');
const vitest = await startVitest('test', [], {
  watch: false,
  include: MEASUREMENTS.map((name) => `tests/bench/${name}.bench.ts`),
  fileParallelism: false, // or they would slow each other down
  testTimeout: 1_200_000, // a whole shift
  reporters: ['minimal'],
});
const results = vitest.state.getTestModules().flatMap((module) => [...module.children.allTests()]);
await vitest.close();

const number = new Intl.NumberFormat('en', { maximumSignificantDigits: 3 });
const lines = MEASUREMENTS.flatMap((name) => results.find((result) => result.name === name)?.meta().lines ?? [name]);
const table = [
  ['What', 'Value', 'Unit', 'Aim'],
  ...lines.map((line) =>
    typeof line === 'string'
      ? [line, 'failed', '', '']
      : [line.what, number.format(line.value), line.unit, aimOf(line)],
  ),
];

function aimOf({ aim, atLeast, value }) {
  if (aim === undefined) return '';
  const isMet = atLeast ? value >= aim : value <= aim;
  return `${atLeast ? 'at least' : 'at most'} ${number.format(aim)}${isMet ? '' : '  MISSED'}`;
}

const widths = table[0].map((_, column) => Math.max(...table.map((row) => row[column].length)));
const pad = (cell, column) => (column === 1 ? cell.padStart(widths[column]) : cell.padEnd(widths[column]));
console.log(`\n${table.map((row) => row.map(pad).join('   ').trimEnd()).join('\n')}`);
