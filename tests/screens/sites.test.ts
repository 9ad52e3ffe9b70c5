import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';

const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-01-2001' };
const site = ['Objekte', 'Zentrallager'];
const openCards = (page: Page) =>
  page.locator('checkpoints-view details').evaluateAll((cards: HTMLDetailsElement[]) => {
    for (const card of cards) card.open = true;
  });

lookAtEveryScreen({
  user: 'guard',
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
  ],
});
