import { defineConfig } from 'vitest/config';

/** Of the unit tests, beside what Angular sets: what one file leaves at work must not meet the services of the next. */
export default defineConfig({
  test: { isolate: true, expect: { poll: { timeout: 60_000 } }, testTimeout: 120_000, hookTimeout: 60_000 },
});
