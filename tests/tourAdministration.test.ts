/*
 * Works through the administration of tours as a supervisor, from adding, ordering and renaming
 * points to deleting a whole tour, and compares the screen with the server's data. The tests hold
 * on to the server's own objects, such as `tour` and `company`, so changes made there show up in
 * them without a new lookup. The first test runs on a plain app that `afterEach` closes, the
 * second on a phone that can be killed halfway through a form.
 */
import type { Page } from 'playwright-core';
import { afterEach, describe, expect, it } from 'vitest';
import { goBack, grantEverything, logIn, screenRests, tap, tapInPopup } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';
import { type RunningApp, startApp } from 'tests/app/startApp';

const NIGHT_TOUR = 301;
const CAR_PARK = { latitude: 51.3072, longitude: 9.5355, accuracy: 8 };
/**
 * A degree of latitude is about 111 km, so this is 100 m to the north. Degrees of longitude are
 * shorter at 51° north, where the same figure is some 63 m to the east.
 */
const DEGREES_OF_100_M = 0.0009;

let app: RunningApp | undefined;
afterEach(() => app?.close());

async function openTours(page: Page): Promise<void> {
  await tap(page, 'Verwaltung');
  await tap(page, 'Rundgänge verwalten');
  await tap(page, /^Zentrallager/);
}

/**
 * Takes the marker at its centre and moves it by pixels of the screen; a negative `down` goes up.
 * The steps in between give the map several moves to follow, as a finger would.
 */
async function dragMarker(page: Page, right: number, down: number): Promise<void> {
  const marker = await page.locator('admin-map .leaflet-marker-icon[alt="Sie sind hier"]').boundingBox();
  const [x, y] = [marker!.x + marker!.width / 2, marker!.y + marker!.height / 2];
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + right, y + down, { steps: 5 });
  await page.mouse.up();
}

it('a supervisor adds the place where she stands to a tour of 40 points, and puts it first', async () => {
  app = await startApp();
  const { page, faults, server } = app;
  const { tours, checkpoints } = server.company;
  const tour = tours.find(({ id }) => id === NIGHT_TOUR)!;
  // Forty copies of the first point with ids 5001 to 5040 and the names `Tür 1` to `Tür 40`. The
  // new point is therefore number 41.
  tour.points = Array.from({ length: 40 }, (_door, i) => ({ ...tour.points[0], id: 5001 + i, name: `Tür ${i + 1}` }));
  await grantEverything(page);
  await page.evaluate((place) => window.phone.gps.moveTo(place), CAR_PARK);

  await logIn(page, 'supervisor');
  await openTours(page);
  await tap(page, tour.name);
  await tap(page, /Karte/);
  await tap(page, 'GPS-Punkt hinzufügen');
  // Right and up is east and north, which is why both differences below must be above zero.
  await dragMarker(page, 60, -40);
  // Three times 10 on top of the 25 it starts with gives the 55 checked below.
  for (const _step of [1, 2, 3]) await tap(page, 'Radius +10');
  await tap(page, 'Übernehmen');
  await page.fill('[name=name]', 'Parkplatz');
  await tap(page, 'Speichern');

  await page.waitForSelector('tour-point-list >> text=Tür 1');
  // The server adds new checkpoints at the end.
  const carPark = checkpoints.at(-1)!;
  expect(carPark).toMatchObject({ type: 'tag.gps', name: 'Parkplatz', radius: 55, zoneId: tour.zoneIds[0] });
  const { latitude, longitude } = carPark as typeof CAR_PARK & typeof carPark;
  for (const moved of [latitude - CAR_PARK.latitude, longitude - CAR_PARK.longitude]) {
    expect(moved).toBeGreaterThan(0);
    expect(moved).toBeLessThan(DEGREES_OF_100_M);
  }

  await tap(page, 'Reihenfolge ändern');
  // Puts `Tür 1` second: 2, 1, 3, 4. Then the third place goes to the front: 3, 2, 1, 4. Last,
  // number 41 does the same, which leaves `Parkplatz`, 3, 2, 1, 4 as the first five.
  await tap(page, 'Tür 1: 2');
  await tap(page, 'Reihenfolge ändern: 3');
  await page.locator('select-dialog').getByRole('button', { name: '1', exact: true }).click();
  await page.locator('tour-point-order li').last().scrollIntoViewIfNeeded();
  await tap(page, 'Reihenfolge ändern: 41');
  await page.locator('select-dialog').getByRole('button', { name: '1', exact: true }).click();
  await tap(page, 'Speichern');
  await page.waitForSelector('tour-point-list li:first-child >> text=Parkplatz');
  // Read from the server's tour and not from the screen, so the order must have been saved.
  const names = tour.points.map(({ name }) => name);
  expect(names).toHaveLength(41);
  expect(names.slice(0, 5)).toEqual(['Parkplatz', 'Tür 3', 'Tür 2', 'Tür 1', 'Tür 4']);
  expect(faults).toEqual([]);
});

describe('on a phone that dies', () => {
  const phone = useKillablePhone();

  it('a new tour gets a new tag, and what was typed and given up is nowhere to be seen', async () => {
    const { company } = phone.server;
    let page = await phone.browser.open(phone.address);
    await grantEverything(page);
    await logIn(page, 'supervisor');
    await openTours(page);
    await tap(page, 'Rundgang hinzufügen');
    await page.fill('[name=name]', 'Kellerrunde');
    await tap(page, 'Speichern');
    await tap(page, 'Punkte');
    // A tag that the company does not have yet; the form for a new point opens, and the tag
    // becomes its `identifier`.
    await page.evaluate(() => window.phone.nfc.scan('04D10A99'));
    await page.fill('[name=name]', 'Heizung');
    await tap(page, 'Speichern');
    const tour = company.tours.at(-1)!;
    expect(tour).toMatchObject({ name: 'Kellerrunde', points: [{ name: 'Heizung' }] });
    expect(company.checkpoints.at(-1)).toMatchObject({ identifier: '04D10A99', name: 'Heizung' });

    await tap(page, 'Heizung');
    await tap(page, 'Bearbeiten');
    await page.fill('[name=name]', 'Lüftung');
    await page.waitForTimeout(1000); // the session is on the phone
    await phone.browser.kill();
    page = await phone.browser.open(phone.address);
    // Can only be filled if the restart came back to the form. The text is entered again, so that
    // there is surely a change to give up.
    await page.fill('[name=name]', 'Lüftung');
    await goBack(page);
    await tapInPopup(page, 'Ja');
    // The old name is back, so the text that was given up has not reached the point's page.
    await page.waitForSelector('admin-tour-point-view >> text=Heizung');
    await screenRests(page);
    await tap(page, 'Bearbeiten');
    await page.fill('[name=name]', 'Öltank');
    await tap(page, 'Speichern');
    await page.waitForSelector('admin-tour-point-view >> text=Öltank');
    await screenRests(page);
    await goBack(page);
    await tap(page, 'Punkte');
    // The list has to show the new name as well, although it was loaded before the change.
    await page.waitForSelector('tour-point-list >> text=Öltank');

    await tap(page, 'Rundgang');
    await tap(page, 'Löschen');
    await tapInPopup(page, 'Löschen');
    await page.waitForSelector('admin-tours-view >> text=Nachtrundgang');
    expect(await page.locator('admin-tours-view tap-row').count()).toBe(1);
    // `toContain` compares by identity, which works because `tour` was taken from this very list.
    expect(company.tours).not.toContain(tour);
  });
});
