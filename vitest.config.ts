import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const folder = (name: string): string => fileURLToPath(new URL(name, import.meta.url));

const WITHOUT_BROWSER = ['{phone,server,tools}/**/*.test.ts', 'tests/{queue,randomShifts}/**/*.test.ts'];

/** Tests that need no Angular builder: the server, the simulated phone, and the app from outside. */
export default defineConfig({
  resolve: {
    alias: Object.fromEntries(['core', 'phone', 'server', 'tests'].map((name) => [name, folder(name)])),
  },
  test: {
    globals: true,
    environment: 'node',
    // On a busy machine everything takes its time: what a test waits for gets a minute.
    expect: { poll: { timeout: 60_000 } },
    testTimeout: 180_000,
    hookTimeout: 180_000,
    projects: [
      // They run by a clock of their own: one that fails once has found a race.
      { extends: true, test: { name: 'alone', include: WITHOUT_BROWSER } },
      // Each browser needs a processor: on a busy machine a test may run out of time once.
      { extends: true, test: { name: 'browser', include: ['tests/**/*.test.ts'], exclude: WITHOUT_BROWSER, retry: 2 } },
    ],
  },
});
