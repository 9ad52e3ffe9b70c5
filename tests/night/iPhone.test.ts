/*
 * Plays the shared night as `ios`, within ten minutes.
 */
import { it } from 'vitest';
import { playNight } from 'tests/night/playNight';

it('a night of a guard and her relief on the same iPhone', () => playNight('ios'), 600_000);
