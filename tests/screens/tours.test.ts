/*
 * Registers what the user nowak sees of her tours. prepare arranges the first tour, and home
 * brings the app to tours-view with the interrupted tour paused. Ways that spread resume continue
 * that tour, so their leave has to end with pause to restore the state the next place expects. The
 * steps of a leave take the screens off from the top: a form first, then what lies under it, then
 * the tour.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';

const openCards = async (page: Page) => {
  for (const card of await page.locator('tours-view task .title').all()) {
    // Clicks only a card that reports itself closed, as a click on an open one would fold it up. A
    // title without the attribute yields null and is left alone.
    if ((await card.getAttribute('aria-expanded')) === 'false') await card.click();
  }
};
/**
 * Continues the paused tour. The steps that follow work inside tour-view, hence the wait for its
 * text.
 */
const resume = [
  openCards,
  'Rundgang fortsetzen',
  (page: Page) => page.waitForSelector('tour-view >> text=Beacon-Scan'),
];
const form = [(page: Page) => page.waitForSelector('form-view form'), screenRests];
/**
 * Gives up a filled form. The question it answers offers 'Eingaben verwerfen', where
 * discardIncident has to answer 'Ja'.
 */
const discard = async (page: Page) => {
  await goBack(page);
  await tapInPopup(page, 'Eingaben verwerfen');
  await screenRests(page);
};
const jobs = [...resume, 'Aufgaben anzeigen', (page: Page) => page.waitForSelector('jobs-view task')];
const incident = [
  ...resume,
  'Ereignis erfassen',
  (page: Page) => page.locator('incident-view single-choice button').click(),
  (page: Page) => page.locator('select-dialog .row', { hasText: 'Sachbeschädigung' }).click(),
  screenRests,
];
const discardIncident = async (page: Page) => {
  await goBack(page);
  await tapInPopup(page, 'Ja');
  await screenRests(page);
};
/**
 * Answers the popup that goBack opens on a running tour, so a goBack has to come before it.
 */
const pause = async (page: Page) => {
  await tapInPopup(page, 'Pausieren');
  await screenRests(page);
};

// TourIncidentForm shows the order of leaving: discard closes the form, discardIncident the
// incident below it, goBack leaves the tour and pause answers its popup.
lookAtEveryScreen({
  user: 'nowak',
  prepare: async ({ page, server: { company } }) => {
    const [tour] = company.tours;
    const defects = company.jobs.find(({ formId }) => formId === 701)!;
    // A copy of the form 701 job, under an id of its own, goes to the tour's third point, so that
    // TourJobForm finds 'Mängel melden' among the jobs.
    company.jobs.push({ ...defects, id: 461, checkpointId: tour.points[2].checkpointId });
    Object.assign(tour, { minDuration: 120, maxDuration: 240 });
    // One chained assignment sets both, the fourth and the fifth point.
    tour.points[3].flexibleOrder = tour.points[4].flexibleOrder = false;
    // The same checkpoint that has just been given the job, so the third point shows both at once.
    const chemicals = company.checkpoints.find(({ id }) => id === tour.points[2].checkpointId)!;
    chemicals.markedForReplacement = { userId: 102, created: new Date().toISOString(), remarks: '' };
    await page.evaluate(() => window.phone.gps.moveTo({ latitude: 51.3072, longitude: 9.5355, accuracy: 10 }));
  },
  home: {
    view: 'tours-view',
    // She was interrupted on a tour.
    way: [
      (page) => tapInPopup(page, 'Fortsetzen'),
      (page) => page.waitForSelector('tour-view'),
      screenRests,
      goBack,
      pause,
    ],
  },
  places: [
    { name: 'ToursView', way: [openCards] },
    { name: 'TourCaseExistsModal', way: [openCards, 'Rundgang starten'] },
    {
      name: 'TourView',
      way: [
        ...resume,
        async (page) => {
          // :enabled leaves out disabled entries, on which click would wait until it times out.
          for (const entry of await page.locator('tour-point-entry .text:enabled').all()) await entry.click();
        },
      ],
      leave: [goBack, pause],
    },
    {
      name: 'TourMap',
      way: [
        ...resume,
        (page) => page.waitForSelector('tour-map .leaflet-marker-icon'),
        (page) => page.locator('native-map .controls .link').last().click(),
      ],
      leave: [goBack, pause],
    },
    { name: 'TourExit', way: [...resume, goBack], leave: [pause] },
    { name: 'BeaconSettingsModal', way: [...resume, 'Beacon-Einstellungen'], leave: [goBack, goBack, pause] },
    {
      name: 'MarkForReplacementModal',
      way: [
        ...resume,
        (page) => page.locator('tour-point-entry .options').first().click(),
        (page) => page.locator('checkpoint-options button').click(),
        (page) => page.waitForSelector('mark-for-replacement-form'),
      ],
      leave: [goBack, goBack, pause],
    },
    { name: 'TourIncident', way: incident, leave: [discardIncident, goBack, pause] },
    {
      name: 'TourIncidentForm',
      way: [...incident, 'Weiter zum Formular', ...form],
      leave: [discard, discardIncident, goBack, pause],
    },
    { name: 'TourJobs', way: jobs, leave: [goBack, goBack, pause] },
    {
      name: 'TourJobForm',
      way: [
        ...jobs,
        (page) => page.locator('jobs-view task .title', { hasText: 'Mängel melden' }).last().click(),
        'Formular ausfüllen',
        ...form,
      ],
      leave: [discard, goBack, goBack, pause],
    },
    {
      name: 'TourMapHelp',
      way: [...resume, 'Probleme mit der Karte', (page) => page.waitForSelector('tour-map-help')],
      leave: [goBack, goBack, pause],
    },
    {
      name: 'TourForm',
      only: 'android', // an iPhone reads no tag unasked
      way: [...resume, (page) => page.evaluate(() => window.phone.nfc.scan('04D10A03')), ...form],
      leave: [discard, goBack, pause],
    },
  ],
});
