import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';

const folder = (name: string): string => fileURLToPath(new URL(name, import.meta.url));

/** Tests that need no Angular builder: the server, the simulated phone, and the app from outside. */
export default defineConfig({
  resolve: {
    alias: Object.fromEntries(['core', 'phone', 'server', 'tests'].map((name) => [name, folder(name)])),
  },
  test: {
    // Each browser needs a processor: on a busy machine a test may run out of time once.
    retry: 2,
    globals: true,
    environment: 'node',
    include: ['{phone,server,tests,tools}/**/*.test.ts'],
    // On a busy machine everything takes its time: what a test waits for gets a minute.
    expect: { poll: { timeout: 60_000 } },
    testTimeout: 180_000,
    hookTimeout: 180_000,
  },
});
