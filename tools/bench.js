// `npm run bench`: measures the production build and prints a table, each line when it is there. One measurement a file, in `tests/bench/`.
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

const { createVitest } = await import('vitest/node');
const vitest = await createVitest('test', {
  watch: false,
  projects: undefined, // those of the tests
  include: ['tests/bench/*.bench.ts'],
  testTimeout: 1_200_000, // a whole shift
  reporters: [{}],
});

const WIDTHS = [66, 7, 10];
const number = new Intl.NumberFormat('en', { maximumSignificantDigits: 3 });

function print(what, value, unit, aim) {
  const cells = [what.padEnd(WIDTHS[0]), value.padStart(WIDTHS[1]), unit.padEnd(WIDTHS[2]), aim];
  console.log(cells.join('   ').trimEnd());
}

function aimOf({ aim, atLeast, value }) {
  if (aim === undefined) return '';
  const isMet = atLeast ? value >= aim : value <= aim;
  return `${atLeast ? 'at least' : 'at most'} ${number.format(aim)}${isMet ? '' : '  MISSED'}`;
}

print('What', 'Value', 'Unit', 'Aim');
// One after the other, or they would slow each other down.
for (const name of MEASUREMENTS) {
  console.log(`== ${name}`);
  const files = await vitest.getRelevantTestSpecifications([`tests/bench/${name}.bench.ts`]);
  const { unhandledErrors } = await vitest.runTestSpecifications(files);
  const modules = files.map(({ testModule }) => testModule);
  const tests = modules.flatMap(({ children }) => [...children.allTests()]);
  for (const line of tests.flatMap((test) => test.meta().lines ?? [])) {
    print(line.what, number.format(line.value), line.unit, aimOf(line));
  }
  const errors = [...unhandledErrors, ...modules.flatMap((module) => module.errors())];
  errors.push(...tests.flatMap((test) => test.result().errors ?? []));
  for (const error of errors) console.error(error.stack ?? error);
  if (errors.length) print(name, 'failed', '', '');
}
await vitest.close();
