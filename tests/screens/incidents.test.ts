/*
 * Looks at the report of an incident in its stages: empty, with the list of types, filled with
 * photos, with a late time, and with the form that belongs to a type. The places start from a
 * site. Once something has been entered, going back asks first, so those places bring their own
 * way out.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';

/**
 * Makes a step that picks a type of incident by its name; the type decides whether a form follows.
 */
const choose = (name: string) => async (page: Page) => {
  await page.locator('incident-view single-choice button').click();
  await page.locator('select-dialog .row', { hasText: name }).click();
  await screenRests(page);
};
const takePhoto = async (page: Page) => {
  // The simulated camera then takes the picture by itself, without anyone pressing its button.
  await page.evaluate(() => (window.phone.camera.automaticAnswer = 'take'));
  await page.locator('incident-view [camera-dialog]').click();
  await page.locator('camera-choice button').first().click();
  // The photo is part of the report only when its thumbnail shows.
  await page.waitForSelector('incident-view .thumbnail img');
  await page.waitForTimeout(2100); // the camera opens only so often
};
const discard = async (page: Page) => {
  await tapInPopup(page, 'Ja');
  await screenRests(page);
};
/**
 * For a report with entries: back, then "Ja" to the question whether to leave.
 */
const leave = [goBack, discard];

lookAtEveryScreen({
  user: 'guard',
  home: { view: 'zone-view', way: ['Objekte', 'Zentrallager'] },
  places: [
    { name: 'IncidentView', way: ['Ereignis erfassen'] },
    {
      name: 'IncidentView types',
      way: ['Ereignis erfassen', (page) => page.locator('incident-view single-choice button').click(), screenRests],
    },
    {
      name: 'IncidentView filled',
      only: 'android', // an iPhone reads no tag unasked
      way: [
        'Ereignis erfassen',
        // The tag of another site.
        (page) => page.evaluate(() => window.phone.nfc.scan('04D10C01')),
        (page) => page.waitForSelector('incident-view :text("Haupteingang")'),
        choose('Offene Tür'),
        (page) => page.fill('incident-view textarea', 'Die Tür zum Treppenhaus steht offen.\nNiemand ist zu sehen.'),
        takePhoto,
        takePhoto,
        (page) => page.waitForSelector('incident-view .count'),
      ],
      leave,
    },
    {
      name: 'PreviewImageModal',
      way: ['Ereignis erfassen', takePhoto, (page) => page.locator('incident-view .thumbnail').click()],
      leave: [goBack, ...leave],
    },
    {
      name: 'IncidentView future',
      way: [
        'Ereignis erfassen',
        choose('Sachbeschädigung'),
        (page) => page.locator('incident-view time-picker button').click(),
        async (page) => {
          // Hours go into the first field and minutes into the last. 23:59 is the last minute of
          // the day, so it lies ahead of the present at nearly any hour.
          await page.locator('time-popup input').first().fill('23');
          await page.locator('time-popup input').last().fill('59');
        },
        'Übernehmen',
      ],
      leave,
    },
    {
      name: 'Incident form',
      way: [
        'Ereignis erfassen',
        choose('Sachbeschädigung'),
        'Weiter zum Formular',
        (page) => page.waitForSelector('form-view form'),
        screenRests,
      ],
      leave: [
        goBack,
        async (page) => {
          // The form lies over the report and asks a question of its own. Only after that is the
          // report in front, and `leave` can put its question.
          await tapInPopup(page, 'Eingaben verwerfen');
          await screenRests(page);
        },
        ...leave,
      ],
    },
  ],
});
