import type { Page } from 'playwright-core';
import { expect, it, vi } from 'vitest';
import { goBack, grantEverything, logIn, popupText, setNetwork, tap, tapInPopup } from 'tests/app/guard';
import { useKillablePhone } from 'tests/app/killablePhone';

const NIGHT_TOUR = 301;
const [GATE, FIRE_PANEL] = ['04D10A01', '04D10A02'];
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'SN2001' };
const TRUCK_PARK = { latitude: 51.3069, longitude: 9.5368, accuracy: 5 };
const LONGEST_WAIT = { timeout: 60_000 };

const phone = useKillablePhone();

const visited = (page: Page, count: number) => page.waitForSelector(`tour-view :text("${count} von 5")`);
const nextScan = (page: Page) => page.waitForTimeout(1100); // the reader takes one tag a second

it('a tour by tag, photo, beacon and geofence, partly offline and killed on the way, arrives as it was walked', async () => {
  const { company, requests } = phone.server;
  for (const point of company.tours.find(({ id }) => id === NIGHT_TOUR)!.points) point.flexibleOrder = false;
  for (const job of company.jobs) job.checkpointId = undefined; // they would lead her away from the tour
  const walkedAt: number[] = [];
  const scan = async (page: Page, tag: string) => {
    await nextScan(page);
    walkedAt.push(Date.now());
    await page.evaluate((id) => window.phone.nfc.scan(id), tag);
  };

  let page = await phone.browser.open(phone.address);
  await grantEverything(page);
  await logIn(page, 'nowak'); // she was interrupted on the same tour
  await tapInPopup(page, 'Fortsetzen');
  await visited(page, 2);
  await goBack(page);
  await tapInPopup(page, 'Pausieren');
  await page.waitForSelector('tours-view');

  await setNetwork(page, 'none');
  await page.locator('tours-view task .title').last().click();
  await tap(page, 'Rundgang starten');
  await tap(page, 'Rundgang neu starten');
  await visited(page, 0);
  await page.evaluate((id) => window.phone.nfc.scan(id), FIRE_PANEL);
  await expect.poll(() => popupText(page), LONGEST_WAIT).toMatch(/falscher Reihenfolge[^]*Haupttor/);
  await tapInPopup(page, 'OK');
  await scan(page, GATE);
  await visited(page, 1);
  await page.waitForTimeout(1000); // the session is on the phone
  await phone.browser.kill();

  page = await phone.browser.open(phone.address);
  await visited(page, 1);
  await scan(page, FIRE_PANEL);
  await visited(page, 2);
  await page.waitForTimeout(3000); // so that the time of a visit is not that of its arrival
  expect(company.tourCases).toHaveLength(1);
  await setNetwork(page, 'wifi');
  await page.evaluate(() => (window.phone.camera.automaticAnswer = 'take'));
  await page.locator('tour-point-entry .options').first().click();
  await page.locator('checkpoint-options button').click();
  await tap(page, 'Senden'); // the tag was torn off
  await tapInPopup(page, 'Foto aufnehmen');
  await page.waitForSelector('preview-image-modal img');
  walkedAt.push(Date.now());
  await tap(page, 'Übernehmen');
  await visited(page, 3);
  walkedAt.push(Date.now());
  await page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK);
  await visited(page, 4);
  walkedAt.push(Date.now());
  await page.evaluate((place) => window.phone.gps.moveTo(place), TRUCK_PARK);
  await visited(page, 5);
  await expect.poll(() => popupText(page), LONGEST_WAIT).toContain('Rundgang abgeschlossen!');

  await vi.waitFor(() => expect(company.tourCases.at(-1)!.status).toBe('finished'), LONGEST_WAIT);
  const [interrupted, tourCase] = company.tourCases;
  expect(interrupted.status).toBe('paused');
  expect(company.tourCases).toHaveLength(2);
  const times = tourCase.points.map(({ created }) => Date.parse(created!));
  // A signal counts as soon as the phone is sure of it; a tag counts at once.
  const late = times.map((time, index) => time - walkedAt[index]);
  for (const ms of late.slice(0, 3)) expect(Math.abs(ms)).toBeLessThan(1500);
  expect(times).toEqual([...times].sort((a, b) => a - b));
  // Each of them once.
  const visits = requests.filter(({ route }) => /^tourcase\/\d+\/tourpointcase/.test(route));
  expect(visits).toHaveLength(5);
  expect(tourCase.points[2].photo?.content.length).toBeGreaterThan(1000);
  expect(tourCase.points[4].position).toMatchObject({ latitude: TRUCK_PARK.latitude });

  await tapInPopup(page, 'OK');
  await goBack(page); // a complete tour is left without a question
  await page.waitForSelector('tours-view');
  // The interrupted one can still be resumed, the complete one cannot.
  expect(await page.locator('tours-view task').count()).toBe(2);
});
