import { startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { heldNodes } from 'tests/bench/memory';
import { visitHelp } from 'tests/bench/screenChange';

const CHANGES = 200;
/** Enough for everything that is made once and kept. */
const FEW = 10;

measure('nodes', async () => {
  const { page, close } = await startApp();
  try {
    const developerTools = await page.context().newCDPSession(page);
    for (let changes = 0; changes < FEW; changes += 2) await visitHelp(page);
    const few = await heldNodes(page, developerTools);
    for (let changes = FEW; changes < CHANGES; changes += 2) await visitHelp(page);
    const many = await heldNodes(page, developerTools);
    return [
      {
        what: `More nodes after ${CHANGES} screen changes than after ${FEW}`,
        value: 100 * (many / few - 1),
        unit: '%',
        aim: 5,
      },
    ];
  } finally {
    await close();
  }
});
