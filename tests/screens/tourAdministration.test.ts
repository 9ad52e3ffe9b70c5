/*
 * Registers the places where a supervisor manages tours, from the list of sites down to a single
 * point and its geofence. The way constants build on one another, from SITES through TOURS and
 * TOUR to POINTS or MAP, so a changed label is mended in one spot. Places that open an editor
 * leave by abandon, which gives the input up and returns to the screen below.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen, type Place } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';

/**
 * AdminTourPointFromBeacon lays this beacon beside the phone before it opens the list of beacons.
 */
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-01-2001' };
const SITES = ['Verwaltung', 'Rundgänge verwalten'];
/**
 * The pattern is anchored at the start: a label that goes on after 'Zentrallager' still matches,
 * while 'Nachtrundgang Zentrallager' does not.
 */
const TOURS = [...SITES, /^Zentrallager/];
const TOUR = [...TOURS, 'Nachtrundgang Zentrallager'];
const POINTS: Place['way'] = [...TOUR, /Punkte/];
const PARK = [...POINTS, (page: Page) => page.waitForSelector('tour-point-list'), 'Lkw-Stellplatz'];
/**
 * The annotation gives the page parameter its type. PARK has none and must write the type out.
 */
const MAP: Place['way'] = [...TOUR, /Karte/, (page) => page.waitForSelector('admin-map .leaflet-marker-icon')];

/**
 * Going back from an editor raises a question, and 'Ja' answers it. AdminTourPointFromGeoFence
 * runs this twice, because its way leads through the geofence editor into a second one.
 */
const abandon = [
  goBack,
  async (page: Page) => {
    await tapInPopup(page, 'Ja');
    await screenRests(page);
  },
];

// The place without a location switches GPS off only when the map is up, closes the dialog that
// follows and switches GPS on again as the last step of its leave.
lookAtEveryScreen({
  user: 'supervisor',
  prepare: ({ page, server: { company } }) => {
    company.memos.length = 0; // a new one announces itself over the first screen
    const [{ points }] = company.tours;
    // The fifth point takes over the texts of the first. The tour needs at least five points, or
    // Object.assign would throw on undefined.
    Object.assign(points[4], { description: points[0].description, directions: points[0].directions });
    // Returned, so that the promise of prepare settles only when the phone has moved.
    return page.evaluate(() => window.phone.gps.moveTo({ latitude: 51.3072, longitude: 9.5355, accuracy: 10 }));
  },
  places: [
    { name: 'AdminTourListZonesView', way: SITES },
    { name: 'AdminToursView', way: [...TOURS, (page) => page.waitForSelector('admin-tours-view .list')] },
    { name: 'AdminTourCreate', way: [...TOURS, 'Rundgang hinzufügen'], leave: abandon },
    { name: 'AdminTourView', way: [...TOUR, (page) => page.waitForSelector('fact-list')] },
    { name: 'AdminTourEdit', way: [...TOUR, 'Bearbeiten'], leave: abandon },
    { name: 'TourPointList', way: [...POINTS, (page) => page.waitForSelector('tour-point-list')] },
    { name: 'TourPointOrder', way: [...POINTS, 'Reihenfolge ändern'] },
    { name: 'AddTourPointModal', way: [...POINTS, 'Punkt hinzufügen'] },
    { name: 'AdminTourMap', way: MAP },
    {
      name: 'AdminCreateGeoFence',
      way: [...MAP, 'GPS-Punkt hinzufügen', (page) => page.waitForSelector('admin-edit-geo-fence ion-footer')],
      leave: abandon,
    },
    {
      name: 'AdminTourPointFromGeoFence',
      way: [
        ...MAP,
        'GPS-Punkt hinzufügen',
        (page) => page.waitForSelector('admin-edit-geo-fence ion-footer'),
        'Übernehmen',
        (page) => page.waitForSelector('admin-tour-point-edit-view'),
      ],
      leave: [...abandon, ...abandon],
    },
    {
      name: 'AdminTourPointFromBeacon',
      way: [
        ...POINTS,
        (page) => page.evaluate((beacon) => window.phone.bluetooth.layDown(beacon), HIGH_RACK),
        'Punkt hinzufügen',
        'Beacon hinzufügen',
        (page) => page.waitForSelector('admin-beacon-view tap-row'),
      ],
    },
    {
      name: 'AdminCreateGeoFenceWithoutLocation',
      way: [
        ...MAP,
        (page) => page.evaluate(() => (window.phone.gps.enabled = false)),
        (page) => page.locator('modal-panel').getByRole('button', { name: 'Schließen' }).click(), // the set-up dialog
        'GPS-Punkt hinzufügen',
        (page) => page.waitForSelector('admin-edit-geo-fence bootstrap-plugin .card'),
      ],
      only: 'android',
      leave: [...abandon, (page) => page.evaluate(() => (window.phone.gps.enabled = true))],
    },
    {
      name: 'AdminTourPointFromTag',
      way: [...POINTS, (page) => page.evaluate(() => window.phone.nfc.scan('04D10A99')), screenRests],
      only: 'android',
      leave: abandon,
    },
    { name: 'AdminTourPointView', way: PARK },
    { name: 'AdminTourPointEdit', way: [...PARK, 'Bearbeiten'], leave: abandon },
    {
      name: 'AdminTourPointMap',
      way: [...PARK, 'Bearbeiten', 'Karte', (page) => page.waitForSelector('admin-edit-geo-fence ion-footer')],
      leave: abandon,
    },
  ],
});
