/*
 * Plays the shared night as `android`, within ten minutes.
 */
import { it } from 'vitest';
import { playNight } from 'tests/night/playNight';

it('a night of a guard and her relief on the same Android phone', () => playNight('android'), 600_000);
