// @vitest-environment jsdom
import '@angular/compiler';
import { afterAll } from 'vitest';
import { putPhoneAway } from 'core/utils/testing/fakePhone';
import { LoneShift } from 'tests/randomShifts/LoneShift';
import { playShifts } from 'tests/randomShifts/playShifts';

afterAll(putPhoneAway);

playShifts('somebody hears of a guard who works alone whenever he needs help, and only then', 4, (seed, server, api) =>
  new LoneShift(seed, server, api).run(),
);
