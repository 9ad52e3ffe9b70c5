/*
 * Lets a guard work ten simulated hours and compares what the page holds after the last with what
 * it held after the first, in percent. The first hour comes before the first measurement, so that
 * what is loaded only once does not count as growth. Each hour begins and ends on the start
 * screen, which is what lets the hours follow one another in a loop.
 */
import type { Page } from 'playwright-core';
import type { Company } from 'server/company/Company';
import { goBack, grantEverything, logIn, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { type RunningApp, startApp } from 'tests/app/startApp';
import { measure } from 'tests/bench/measure';
import { heldBytes, heldNodes } from 'tests/bench/memory';

const HOURS = 10;
const LONE_GUARD = 103;
const TAGS = ['04D10A01', '04D10A02', '04D10A03'];

measure('shift', async () => {
  const app = await startApp({ clock: '2026-03-02T20:00' });
  const { page, server } = app;
  try {
    prepare(server.company);
    const developerTools = await page.context().newCDPSession(page);
    await grantEverything(page);
    await logIn(page, 'nowak');
    await workForAnHour(app);
    const held = async () => ({ nodes: await heldNodes(page, developerTools), bytes: await heldBytes(developerTools) });
    const first = await held();
    for (let hour = 2; hour <= HOURS; hour++) await workForAnHour(app);
    const last = await held();
    // Growth in percent: 1,000 nodes at first and 1,030 in the end give 100 * (1.03 - 1) = 3.
    const more = (what: 'nodes' | 'bytes') => 100 * (last[what] / first[what] - 1);
    return [
      {
        what: `More nodes after a shift of ${HOURS} hours than after its first`,
        value: more('nodes'),
        unit: '%',
        aim: 5,
      },
      { what: '… and more memory', value: more('bytes'), unit: '%', aim: 10 },
    ];
  } finally {
    await app.close();
  }
});

/**
 * Changes the data of the server in place, before anybody logs in. Tours keep at most as many
 * points as there are tags, because walkTour scans each tag once.
 */
function prepare(company: Company): void {
  company.tourCases.length = 0;
  company.cases[0].editorId = LONE_GUARD;
  company.settingsOf(LONE_GUARD).alarmprofile!.checkConnection = false; // the cellars of this site are known
  for (const job of company.jobs) job.checkpointId = undefined; // a scan would open them
  for (const tour of company.tours)
    Object.assign(tour, { schedule: undefined, points: tour.points.slice(0, TAGS.length) });
}

/** Begins and ends on the start screen. */
async function workForAnHour({ page, server, clock }: RunningApp): Promise<void> {
  // The function runs in the page and cannot see the variables here, so the type goes along as an
  // argument.
  const network = (type: 'none' | 'wifi') => page.evaluate((to) => window.phone.network.set(to), type);
  server.raiseEvent('MEMO::NEW');
  await readMemo(page);
  await goToTours(page);
  await walkTour(page, clock);
  await writeToCase(page, server.now());
  // The three waits make 50 minutes and the two tours 3 minutes each, so a round moves the clock
  // by at least 56.
  await clock.pass('25 min');

  await goToTours(page);
  // The second tour is walked offline. The 15 minutes after the network is back give the app time
  // to catch up before the next round or the measurement.
  await network('none');
  await walkTour(page, clock);
  await clock.pass('10 min');
  await network('wifi');
  await clock.pass('15 min');
}

async function readMemo(page: Page): Promise<void> {
  await tap(page, 'Mitteilungen');
  await page.locator('memos-dialog .row').first().click();
  await closeDialog(page);
}

async function goToTours(page: Page): Promise<void> {
  for (const entry of ['Objekte', 'Zentrallager', 'Rundgänge']) await tap(page, entry);
}

async function walkTour(page: Page, clock: RunningApp['clock']): Promise<void> {
  await page.locator('tours-view task .title').first().click();
  await tap(page, 'Rundgang starten');
  for (const tag of TAGS) {
    await clock.pass('1 min');
    await page.evaluate((id) => window.phone.nfc.scan(id), tag);
  }
  await tapInPopup(page, 'OK');
  // goToTours opened three of these screens and the tap on the task the fourth. The names only
  // tell the reader which one is left.
  for (const _screen of ['tour', 'tours', 'site', 'sites']) await goBack(page);
}

async function writeToCase(page: Page, time: number): Promise<void> {
  await tap(page, 'Vorgänge');
  await tap(page, 'Zaun hinter Rampe 3');
  await tap(page, 'Kommentare');
  await tap(page, 'Neuer Kommentar');
  await page.fill('comment-form textarea', `Geprüft um ${new Date(time).toISOString()}`);
  await page.click('comment-form ion-button[type=submit]');
  // Waits until the form is gone, so that the dialog is not closed over a comment still being
  // sent.
  await page.locator('comment-form').waitFor({ state: 'detached' });
  await closeDialog(page);
}

async function closeDialog(page: Page): Promise<void> {
  await page.locator('modal-header button').last().click();
  await page.locator('modal-header').waitFor({ state: 'detached' });
  await screenRests(page);
}
