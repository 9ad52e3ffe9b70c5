import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';

const openCards = async (page: Page) => {
  for (const card of await page.locator('tours-view task .title').all()) {
    if ((await card.getAttribute('aria-expanded')) === 'false') await card.click();
  }
};
const resume = [
  openCards,
  'Rundgang fortsetzen',
  (page: Page) => page.waitForSelector('tour-view >> text=Beacon-Scan'),
];
const pause = async (page: Page) => {
  await tapInPopup(page, 'Pausieren');
  await screenRests(page);
};

lookAtEveryScreen({
  user: 'nowak',
  prepare: async ({ page, server: { company } }) => {
    const [tour] = company.tours;
    Object.assign(tour, { minDuration: 120, maxDuration: 240 });
    tour.points[3].flexibleOrder = tour.points[4].flexibleOrder = false;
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
  ],
});
