// @vitest-environment jsdom
import '@angular/compiler';
import { afterAll, beforeAll, it } from 'vitest';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import { configurationSteps } from 'core/start/configuration';
import { putPhoneAway } from 'core/utils/testing/fakePhone';
import { LoneShift } from 'tests/randomShifts/LoneShift';

/** `SHIFTS=500 npx vitest run tests/randomShifts` plays more of them, `SHIFT=17` one alone, `FIRST=17` begins there. */
const [FIRST, SHIFTS] = process.env.SHIFT
  ? [Number(process.env.SHIFT), 1]
  : [Number(process.env.FIRST ?? 1), Number(process.env.SHIFTS ?? 4)];

beforeAll(() => {
  for (const configure of configurationSteps) configure();
});

afterAll(putPhoneAway);

it.each(Array.from({ length: SHIFTS }, (_, index) => FIRST + index))(
  'somebody hears of a guard who works alone whenever he needs help, and only then (shift %i)',
  async (seed) => {
    const server = await createServer({ clock });
    try {
      await new LoneShift(seed, server, `${await server.listen()}/api/`).run();
    } finally {
      await server.close();
    }
  },
  600_000,
);
