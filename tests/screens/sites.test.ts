/*
 * Registers the places around a site: its page, contacts and checkpoints, the beacons nearby and a
 * form that a tag opens. prepare adds a job to the server's data, and most ways start with site to
 * reach Zentrallager. The form has a leave of its own, because going back from it raises a
 * question about the input.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';

const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-01-2001' };
const site = ['Objekte', 'Zentrallager'];
/**
 * The cards are listed once and without waiting, so on a screen that has none the loop does
 * nothing.
 */
const openCards = async (page: Page) => {
  for (const card of await page.locator('checkpoints-view button.title').all()) await card.click();
};

lookAtEveryScreen({
  user: 'guard',
  prepare: ({ server: { company } }) => {
    // The job with form 701 is only the template and has to exist, since the ! checks nothing at
    // run time.
    const defects = company.jobs.find(({ formId }) => formId === 701)!;
    // Puts a copy at checkpoint 1103 under an id of its own. The copy is shallow, so nested values
    // are shared with the template.
    company.jobs.push({ ...defects, id: 461, checkpointId: 1103 });
  },
  places: [
    { name: 'ZonesView', way: ['Objekte'] },
    {
      name: 'ZoneView',
      way: [
        ...site,
        (page) => page.locator('zone-view summary', { hasText: 'Informationen' }).click(),
        (page) => page.locator('zone-view summary', { hasText: 'Ansprechpartner' }).click(),
        (page) => page.locator('zone-view summary', { hasText: 'Letzte Ereignisse' }).click(),
        (page) => page.waitForSelector('zone-incidents .row'),
      ],
    },
    {
      name: 'ContactsPopup',
      way: [...site, (page) => page.locator('zone-view summary', { hasText: 'Ansprechpartner' }).click(), 'Hasselbach'],
    },
    {
      name: 'BeaconModal',
      way: [
        (page) => page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK),
        (page) => page.locator('app-header button', { hasText: 'Beacons' }).click(),
        (page) => page.waitForSelector('beacon-dialog .card'),
      ],
    },
    { name: 'CheckPoints', way: [...site, 'Kontrollpunkte', openCards] },
    {
      name: 'ZoneForm',
      only: 'android', // an iPhone reads no tag unasked
      way: [
        ...site,
        (page) => page.evaluate(() => window.phone.nfc.scan('04D10A03')),
        (page) => page.waitForSelector('form-view form'),
        screenRests,
      ],
      leave: [goBack, (page) => tapInPopup(page, 'Eingaben verwerfen'), screenRests],
    },
  ],
});
