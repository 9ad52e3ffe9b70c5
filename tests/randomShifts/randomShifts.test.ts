// @vitest-environment jsdom
import '@angular/compiler';
import { beforeAll, it } from 'vitest';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import { configurationSteps } from 'core/start/configuration';
import { Shift } from 'tests/randomShifts/Shift';

/** `SHIFTS=500 npx vitest run tests/randomShifts` plays more of them, `SHIFT=17` one alone. */
const [FIRST, SHIFTS] = process.env.SHIFT
  ? [Number(process.env.SHIFT), 1]
  : [Number(process.env.FIRST ?? 1), Number(process.env.SHIFTS ?? 12)];

beforeAll(() => {
  for (const configure of configurationSteps) configure();
});

it.each(Array.from({ length: SHIFTS }, (_, index) => FIRST + index))(
  'three guards share two phones: server and phones know what each has done, once and under his name (shift %i)',
  async (seed) => {
    const server = await createServer({ clock });
    try {
      await new Shift(seed, server, `${await server.listen()}/api/`).run();
    } finally {
      await server.close();
    }
  },
  600_000,
);
