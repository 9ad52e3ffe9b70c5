// @vitest-environment jsdom
import '@angular/compiler';
import { playShifts } from 'tests/randomShifts/playShifts';
import { Shift } from 'tests/randomShifts/Shift';

// Each seed gets a Shift of its own, on the server that playShifts opens and closes around it.
playShifts(
  'three guards share two phones: server and phones know what each has done, once and under his name',
  12,
  (seed, server, api) => new Shift(seed, server, api).run(),
);
