import type { Page } from 'playwright-core';
import { goBack, grantEverything, logIn, screenRests, tap } from 'tests/app/guard';
import { startApp } from 'tests/app/startApp';
import { longestFreeze, slowDown } from 'tests/bench/longestFreeze';
import { measure, median } from 'tests/bench/measure';
import { tapAndSee } from 'tests/bench/screenChange';
import type { Job } from 'server/company/jobs';
import { sites } from 'server/company/zones';

const VISITS = 7;
const [FEW, MANY, CHANGING] = [10, 1000, 300];
/** A new phone is set up first. */
const SETTLE_MS = 6000;
const MINUTE_MS = 60_000;
/** By then the site is stored, and its list is open and at rest. */
const CLOSES_IN_MS = 35_000;
const REST_MS = 25_000;

measure('jobs', async () => {
  const { page, server, close } = await startApp();
  const { jobs, jobCases } = server.company;
  const example = jobs.find(({ zoneId, checkpointId }) => zoneId === sites.warehouse && !checkpointId)!;
  const plan = (count: number, closing = 0) => jobs.splice(0, jobs.length, ...scheduled(example, count, closing));
  try {
    jobCases.length = 0;
    await grantEverything(page);
    await logIn(page);
    await page.waitForTimeout(SETTLE_MS);
    await tap(page, 'Objekte');
    plan(FEW);
    const few = await timeToOpen(page);
    plan(MANY);
    const many = await timeToOpen(page);
    plan(MANY, CHANGING);
    await slowDown(page);
    await tap(page, 'Zentrallager');
    await tap(page, 'Aufgaben');
    await page.waitForTimeout(REST_MS);
    const later = page.locator('jobs-view h2', { hasText: 'Spätere' });
    if (await later.isVisible()) throw new Error('The windows have closed too early');
    const froze = await longestFreeze(page, () => later.waitFor());
    return [
      { what: `Opening ${MANY} scheduled jobs: longer than ${FEW}`, value: many - few, unit: 'ms', aim: 100 },
      { what: `Longest freeze when ${CHANGING} windows change in one second`, value: froze, unit: 'ms', aim: 100 },
    ];
  } finally {
    await close();
  }
});

/** All can be done until midnight, the first ones only for some seconds more. */
function scheduled(example: Job, count: number, closing: number): Job[] {
  const today = new Date().setHours(0, 0, 0, 0);
  const openMinutes = (Date.now() + CLOSES_IN_MS - today) / MINUTE_MS;
  return Array.from({ length: count }, (_, index) => ({
    ...example,
    id: 500_000 + index,
    name: `${index + 1}. Tor prüfen`,
    formId: undefined,
    schedule: { everyMinutes: 1440, openMinutes: index < closing ? openMinutes : 1440, amount: 1 },
  }));
}

/** From the site to its jobs, and back to the list of sites. */
async function timeToOpen(page: Page): Promise<number> {
  await tap(page, 'Zentrallager');
  const times: number[] = [];
  for (let visit = 0; visit < VISITS; visit++) {
    const entry = page.locator('zone-view .row', { hasText: 'Aufgaben' });
    await entry.evaluate((row) => (row.id = 'jobs'));
    times.push(await page.evaluate(tapAndSee, '#jobs'));
    await screenRests(page);
    await goBack(page);
  }
  await goBack(page);
  return median(times);
}
