import { beforeAll, it } from 'vitest';
import { clock } from 'phone/testing/clock';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { configurationSteps } from 'core/start/configuration';

const { SHIFT, FIRST, SHIFTS } = process.env;

/**
 * Each shift with a server of its own. `SHIFTS=500 npx vitest run tests/randomShifts` plays more of them, `SHIFT=17` one
 * alone, `FIRST=17` begins there.
 */
export function playShifts(
  whatMustBe: string,
  usually: number,
  play: (seed: number, server: DevServer, api: string) => Promise<void>,
): void {
  beforeAll(() => {
    for (const configure of configurationSteps) configure();
  });

  const first = Number(SHIFT ?? FIRST ?? 1);
  const count = SHIFT ? 1 : Number(SHIFTS ?? usually);
  it.each(Array.from({ length: count }, (_, index) => first + index))(
    `${whatMustBe} (shift %i)`,
    async (seed) => {
      const server = await createServer({ clock });
      try {
        await play(seed, server, `${await server.listen()}/api/`);
      } finally {
        await server.close();
      }
    },
    600_000,
  );
}
