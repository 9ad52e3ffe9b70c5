/*
 * Leads a supervisor through the administration: registering, replacing and reading checkpoints,
 * and registering badges, keys and beacons. Tags and beacons do not exist here, so steps in the
 * page hand them to the simulated phone while the matching screen is open. Places that start with
 * the scan of a tag are limited to Android.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';

/**
 * Laid down together with the next one; the two differ in address and name, and only this one
 * states a battery level.
 */
const SPARE = { address: 'C4:7C:8D:1A:20:11', name: 'BlueUp-01-2011', battery: 90 };
const HIGH_RACK = { address: 'C4:7C:8D:1A:20:01', name: 'BlueUp-01-2001' };

/** An iPhone reads none until it is asked to; the dialogs are the same there. */
const scanned = { only: 'android' } as const;
/**
 * Makes a step that holds a tag to the phone and waits for the dialog it should open. The selector
 * differs by case: an unknown tag leads to the form for a new checkpoint, a taken one to the
 * details of its checkpoint.
 */
const scan = (tagId: string, dialog: string) => async (page: Page) => {
  await page.waitForTimeout(2600); // the reader ignores a tag that it has just read
  // The function runs in the page and cannot see `tagId`, so the value is passed as an argument.
  await page.evaluate((id) => window.phone.nfc.scan(id), tagId);
  await page.waitForSelector(dialog);
};
/**
 * Puts both beacons within reach of the simulated Bluetooth.
 */
const layDownBeacons = (page: Page) =>
  page.evaluate((beacons) => beacons.forEach((one) => window.phone.bluetooth.layDown(one)), [SPARE, HIGH_RACK]);

const register = ['Verwaltung', 'Kontrollpunkt registrieren', 'Zentrallager'];
/**
 * The beacons are laid down before the screen that looks for them opens.
 */
const beacons = ['Verwaltung', layDownBeacons, 'Beacon registrieren', 'Zentrallager'];

lookAtEveryScreen({
  user: 'supervisor',
  // Gives the first checkpoint a mark for replacement, with user, time and remark, so that the
  // screens have such a case to show.
  prepare: ({ server: { company } }) => {
    const created = '2025-03-12T17:20:00.000Z';
    company.checkpoints[0].markedForReplacement = { userId: 101, created, remarks: 'Abgerissen' };
  },
  places: [
    { name: 'AdminView', way: ['Verwaltung'] },
    { name: 'time clock', way: ['Verwaltung', 'Stempeluhr'], leave: ['Nein'] },
    { name: 'AdminZones', way: ['Verwaltung', 'Kontrollpunkt registrieren'] },
    { name: 'AdminAddCheckpoint', way: register },
    { name: 'AddCheckpointDialog', ...scanned, way: [...register, scan('04F00001', 'add-checkpoint-dialog')] },
    { name: 'taken tag', ...scanned, way: [...register, scan('04D10A02', 'checkpoint-info-dialog')] },
    { name: 'AdminBeaconZones', way: ['Verwaltung', 'Beacon registrieren'] },
    { name: 'AdminSwapZones', way: ['Verwaltung', 'Kontrollpunkt ersetzen'] },
    { name: 'AdminReadCheckpoint', way: ['Verwaltung', 'auslesen'] },
    { name: 'CheckPointInfo', ...scanned, way: ['Verwaltung', 'auslesen', scan('04D10C04', 'checkpoint-info-dialog')] },
    { name: 'AdminSwapCheckpoint', way: ['Verwaltung', 'Kontrollpunkt ersetzen', 'Zentrallager'] },
    {
      name: 'SwapCheckpointDialog',
      way: ['Verwaltung', 'Kontrollpunkt ersetzen', 'Zentrallager', 'Haupttor'],
      ...scanned,
    },
    { name: 'AdminUsers', way: ['Verwaltung', 'Ausweis registrieren'] },
    { name: 'AdminUser', way: ['Verwaltung', 'Ausweis registrieren', 'Brandt'] },
    {
      name: 'card of another',
      ...scanned,
      way: ['Verwaltung', 'Ausweis registrieren', 'Nowak', scan('04A2B3C4', '[role=alertdialog]')],
      leave: ['OK'],
    },
    { name: 'AdminKeys', way: ['Verwaltung', 'Schlüssel registrieren', 'Registrierte'] },
    { name: 'AdminKey', way: ['Verwaltung', 'Schlüssel registrieren', 'Haupttor'] },
    { name: 'AdminBeacons', way: [...beacons, (page) => page.waitForSelector('admin-beacon-view >> text=Gang 7')] },
    { name: 'AssignBeaconDialog', way: [...beacons, 'Nicht festgelegt'] },
    { name: 'ThresholdDialog', way: [...beacons, 'Gang 7', 'Schwellwert messen'] },
  ],
});
