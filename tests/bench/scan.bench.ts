import { grantEverything, logIn, tap } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { measure, median } from 'tests/bench/measure';

const SCANS = 9;
const TAGS = ['04D10A01', '04D10A02', '04D10A03'];
/** Toasts come one after the other. */
const NEXT_TAG_MS = 2500;

measure('scan', async () => {
  const { page, server, close } = await startApp();
  try {
    for (const job of server.company.jobs) job.checkpointId = undefined; // a scan would open them
    await grantEverything(page);
    await logIn(page);
    await tap(page, 'Objekte');
    await tap(page, 'Zentrallager');
    const times: number[] = [];
    while (times.length < SCANS) {
      await page.waitForTimeout(NEXT_TAG_MS);
      times.push(await page.evaluate(holdAndFeel, TAGS[times.length % TAGS.length]));
    }
    return [{ what: 'A scan until vibration and toast', value: median(times), unit: 'ms', aim: 100 }];
  } finally {
    await close();
  }
});

/** Runs in the page. */
function holdAndFeel(tagId: string): Promise<number> {
  const { nfc, toasts, vibrations } = window.phone;
  const [told, felt] = [toasts.length, vibrations.length];
  const start = performance.now();
  nfc.scan(tagId);
  return new Promise((resolve) => {
    const look = () => {
      if (toasts.length > told && vibrations.length > felt) resolve(performance.now() - start);
      else setTimeout(look);
    };
    look();
  });
}
