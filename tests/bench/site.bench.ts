/*
 * Measures what a site with 1,000 jobs costs compared with an empty one: to open it, to come back
 * to it after a kill, and the longest freeze while it is stored. One server holds both sites, and
 * addSites has to add them before the first phone logs in. Each visit gets a browser of its own,
 * and small and large visits alternate, so that a slow spell of the machine is likely to hit both.
 * The times are differences of medians, but the freeze is a single measurement on a slowed page.
 */
import type { Page } from 'playwright-core';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import type { Company } from 'server/company/Company';
import { createServer } from 'server/createServer';
import { applyDeveloperSettings } from 'tests/app/developerSettings';
import { grantEverything, logIn, tap } from 'tests/app/guard';
import { appAddress } from 'tests/app/startApp';
import { longestFreeze, slowDown } from 'tests/bench/longestFreeze';
import { measure, median } from 'tests/bench/measure';

const ROUNDS = 3;
const [SMALL, LARGE] = [8001, 8002];
const NUMBERS = { checkpoints: 300, tours: 40, pointsOfTour: 12, jobs: 1000, jobsWithForm: 100 };
const FORM_OF_TEN_FIELDS = 701;
/** A large site takes its time to the storage, also on a busy machine. */
const STORED_MS = 8000;

/**
 * The three parts follow one another without a gap, so their sum is the time from the tap until
 * the site is seen.
 */
interface Opening {
  /** From the tap until the reply is here, until it is mapped, until it can be seen, in ms. */
  reply: number;
  mapping: number;
  drawing: number;
}

measure('site', async () => {
  const server = await createServer({ www: 'dist/www' });
  try {
    const address = appAddress(await server.listen());
    addSites(server.company);
    const visits = { small: [] as Visit[], large: [] as Visit[] };
    while (visits.large.length < ROUNDS) {
      visits.small.push(await visit(address, SMALL));
      visits.large.push(await visit(address, LARGE));
    }
    // Medians first, then the difference: 400, 900 and 450 ms for the large site against 100, 120
    // and 110 for the small one give 450 - 110 = 340, and the one slow visit does no harm. Since
    // each part has its own medians, the parts need not add up exactly to the whole.
    const more = (value: (visit: Visit) => number) => median(visits.large.map(value)) - median(visits.small.map(value));
    const whole = ({ reply, mapping, drawing }: Visit) => reply + mapping + drawing;
    const ms = (what: string, value: number, aim?: number) => ({ what, value, unit: 'ms', aim });
    return [
      ms('A site of 1,000 jobs takes longer to open than an empty one', more(whole), 500),
      ms(
        '… until the reply is here',
        more(({ reply }) => reply),
      ),
      ms(
        '… to map it',
        more(({ mapping }) => mapping),
      ),
      ms(
        '… to draw it',
        more(({ drawing }) => drawing),
      ),
      ms(
        '… and to come back after a kill',
        more(({ comeback }) => comeback),
        500,
      ),
      ms('Longest freeze while it is stored, on a slow phone', await storeSlowly(address), 100),
    ];
  } finally {
    await server.close();
  }
});

type Visit = Opening & { comeback: number };

async function visit(address: string, zoneId: number): Promise<Visit> {
  const phone = new KillableBrowser((context) => applyDeveloperSettings(context));
  try {
    const page = await phone.open(address);
    await goToSites(page);
    // The page gets only the source of openSite, which could not call nameOf there, so the
    // finished name goes along.
    const opening = await page.evaluate(openSite, nameOf(zoneId));
    // The kill has to wait until the site is stored, or the second start would have nothing to
    // come back to.
    await page.waitForTimeout(STORED_MS);
    await phone.kill();
    const restarted = await phone.open(address);
    // In the restarted page performance.now() counts from its navigation, so the first value that
    // is not false is already the time of the comeback. It is checked in each frame.
    const isSeen = () => !!document.querySelector('zone-view:not(.ion-page-invisible)') && performance.now();
    const seen = await restarted.waitForFunction(isSeen, undefined, { polling: 'raf' });
    return { ...opening, comeback: Number(await seen.jsonValue()) };
  } finally {
    await phone.throwAway();
  }
}

/** The storing begins when the site is there, and nobody waits for it. */
async function storeSlowly(address: string): Promise<number> {
  const phone = new KillableBrowser((context) => applyDeveloperSettings(context));
  try {
    const page = await phone.open(address);
    await goToSites(page);
    // Slowed only now, so that the login does not take longer than it must.
    await slowDown(page);
    // Ends when the site is seen, so the watch for freezes covers the storing and not the opening.
    await page.evaluate(openSite, nameOf(LARGE));
    return await longestFreeze(page, () => page.waitForTimeout(STORED_MS), 0);
  } finally {
    await phone.throwAway();
  }
}

async function goToSites(page: Page): Promise<void> {
  await grantEverything(page);
  await logIn(page);
  await tap(page, 'Objekte');
  await page.waitForSelector('zones-view .row');
}

/** Runs in the page. */
function openSite(name: string): Promise<Opening> {
  const rows = [...document.querySelectorAll<HTMLElement>('zones-view .row')];
  const create = document.createElement.bind(document);
  let mappedAt = 0;
  // The creation of the zone-view element marks the end of the mapping and the start of the
  // drawing. If more than one is created, the last before the site is seen counts. The original
  // function was bound to the document above, because it fails when it is called without it.
  document.createElement = (tag: string, options?: ElementCreationOptions) => {
    if (tag === 'zone-view') mappedAt = performance.now();
    return create(tag, options);
  };
  const start = performance.now();
  rows.find((row) => row.innerText.includes(name))!.click();
  return new Promise((resolve) => {
    const tell = () => {
      const seenAt = performance.now();
      const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      // These times and performance.now() share one clock and can be subtracted. A tap at 1,000, a
      // reply at 1,300, the element at 1,450 and the view seen at 1,600 give 300, 150 and 150 ms.
      const repliedAt = requests.find((request) => /\/zone\/\d+$/.test(request.name))!.responseEnd;
      resolve({ reply: repliedAt - start, mapping: mappedAt - repliedAt, drawing: seenAt - mappedAt });
    };
    const look = () => {
      const isSeen = document.querySelector('zone-view:not(.ion-page-invisible)');
      // Once the view is found, tell runs one frame later, when the view has had its chance to be
      // painted.
      requestAnimationFrame(isSeen ? tell : look);
    };
    look();
  });
}

/**
 * openSite takes the first row that contains this name, so no other site may have a name that
 * contains it.
 */
function nameOf(zoneId: number): string {
  return `Messobjekt ${zoneId}`;
}

/**
 * Copies the first zone, checkpoint and tour of the company as patterns and fills only the large
 * site; the small one stays empty. The user named guard gets both sites, or they would be missing
 * from his list. Each kind of object has its own range of ids, and none of them overlap: the
 * points, for example, take 830,000 to 830,479.
 */
function addSites(company: Company): void {
  const [pattern] = company.zones;
  company.zones.push(...[SMALL, LARGE].map((id) => ({ ...pattern, id, name: nameOf(id) })));
  company.users.find(({ username }) => username === 'guard')!.zoneIds.push(SMALL, LARGE);

  const list = <T>(length: number, make: (index: number) => T) => Array.from({ length }, (_, index) => make(index));
  const [tag] = company.checkpoints;
  const checkpoints = list(NUMBERS.checkpoints, (index) => {
    return { ...tag, id: 810_000 + index, zoneId: LARGE, identifier: `04E${index}`, name: `Tor ${index}` };
  });
  company.checkpoints.push(...checkpoints);
  // Starts again from the front when the checkpoints run out: the tours have 40 * 12 = 480 points
  // for 300 checkpoints, so number 305 gets the one at index 5.
  const checkpointOf = (index: number) => checkpoints[index % checkpoints.length].id;

  const [tour] = company.tours;
  const tours = list(NUMBERS.tours, (index) => ({
    ...tour,
    id: 820_000 + index,
    name: `Rundgang ${index}`,
    zoneIds: [LARGE],
    points: list(NUMBERS.pointsOfTour, (place) => {
      // Counts on over all tours, so that no two points share an id: place 3 of tour 2 gives 2 *
      // 12 + 3 = 27 and the id 830,027.
      const number = index * NUMBERS.pointsOfTour + place;
      return { ...tour.points[1], id: 830_000 + number, checkpointId: checkpointOf(number) };
    }),
  }));
  company.tours.push(...tours);

  // Odd jobs belong to a checkpoint and even ones to none: job 301 gets the checkpoint at index 1,
  // job 300 stays without. The first 100 have a form, so half of those have a checkpoint too.
  const jobs = list(NUMBERS.jobs, (index) => ({
    id: 840_000 + index,
    zoneId: LARGE,
    checkpointId: index % 2 ? checkpointOf(index) : undefined,
    name: `Aufgabe ${index}`,
    description: 'Zweimal im Zeitfenster',
    always_required: false,
    formId: index < NUMBERS.jobsWithForm ? FORM_OF_TEN_FIELDS : undefined,
    schedule: { everyMinutes: 60, openMinutes: 50, amount: 2 },
  }));
  company.jobs.push(...jobs);
}
