/*
 * Looks at keys as a tree, by search and by site, at handing them over, and at the visitor
 * counter. The preparation lends out two keys and allows one to go to outsiders, which the form
 * with the signature needs. The tree opens level by level, so its steps have a fixed order.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';

/**
 * Takes the last tree in the document and the first button in it with that name.
 */
const unfold = (page: Page, name: string) =>
  page.locator('ion-tree-list').last().getByRole('button', { name }).first().click();
/**
 * From the outside in: an inner entry can be tapped only when the one around it is open.
 */
const openAll = [
  (page: Page) => unfold(page, 'Hasselbach'),
  (page: Page) => unfold(page, 'Zentrallager'),
  (page: Page) => unfold(page, 'Nachtbund'),
];
/**
 * Fills in a receiver and signs with the mouse, since the signature is a drawing.
 */
const sign = async (page: Page) => {
  await page.locator('receiver-form input[name=name]').fill('Hauptbrandmeister Ohlendorf');
  await page.locator('signature-field button').click();
  await page.locator('signature-pad-view canvas').hover(); // once the dialog stands still
  // The mouse takes coordinates of the page, so the corner of the canvas is added to each point.
  // The stroke runs 160 px to the right and 40 px up, in five moves, so that the canvas sees a
  // line and not just its ends.
  const canvas = (await page.locator('signature-pad-view canvas').boundingBox())!;
  await page.mouse.move(canvas.x + 40, canvas.y + 90);
  await page.mouse.down();
  await page.mouse.move(canvas.x + 200, canvas.y + 50, { steps: 5 });
  await page.mouse.up();
  await page.locator('signature-pad-view ion-button').last().click();
  // The signature has been accepted once its picture stands in the form.
  await page.waitForSelector('signature-field img');
};

lookAtEveryScreen({
  user: 'guard',
  prepare: ({ server: { company } }) => {
    const taken = '2025-03-12T17:20:00.000Z';
    company.zones[0].gpsSettings.key = true;
    company.keys[0].deliverable_to_everyone = true;
    // One key is out with user 101, the other with user 103 and a note, so the list shows both
    // cases.
    company.keyCases.push(
      { id: 861, keyId: 811, userId: 101, taken },
      { id: 862, keyId: 803, userId: 103, taken, notes: 'Bis zum Ende der Inventur' },
    );
  },
  places: [
    { name: 'KeysView', way: ['Schlüssel', ...openAll] },
    {
      name: 'KeysView search',
      way: [
        'Schlüssel',
        (page) => page.locator('search-field input').fill('tor'),
        (page) => page.waitForSelector('ion-tree-list >> text=Haupttor'),
      ],
    },
    { name: 'ZoneKeysView', way: ['Objekte', 'Zentrallager', 'Schlüssel'] },
    {
      name: 'AssignKeyModal ring',
      way: ['Schlüssel', ...openAll, /Nachtbund: /, (page) => page.waitForSelector('assign-key-modal')],
    },
    {
      name: 'AssignKeyModal own key',
      way: ['Schlüssel', 'Kühlhalle', (page) => page.waitForSelector('assign-key-modal')],
    },
    { name: 'ReceiverForm', way: ['Schlüssel', ...openAll, 'Brandmeldezentrale', 'An Dritte', sign] },
    { name: 'CounterView', way: ['Besucherzähler', '+1'] },
    {
      name: 'CounterSettingsModal',
      way: ['Besucherzähler', 'Einstellungen', (page) => page.locator('counter-settings-modal input').last().click()],
    },
  ],
});
