/*
 * Compares the sorted screen names listed per test with the sorted keys of State, so a screen
 * listed twice fails as well as a missing one.
 */
import { expect, it } from 'vitest';
import { State } from 'core/utils/navigation/State';
import { screensByTest } from 'tests/app/screensByTest';

it('some test looks at each screen of the app', () => {
  expect(Object.values(screensByTest).flat().sort(), 'tests/app/screensByTest.ts').toEqual(Object.keys(State).sort());
});
