/*
 * Registers a single place, LocationModal, for the user guard. Once GPS is on for user 101 in the
 * server's device settings, the way opens the dialog and moves the phone until a second list entry
 * shows.
 */
import { usualDeviceSettings } from 'server/company/deviceSettings';
import { lookAtEveryScreen } from 'tests/app/everyScreen';

const GUARD_ID = 101;

lookAtEveryScreen({
  user: 'guard',
  prepare: ({ server }) => {
    // The usual settings are spread first, so that the gps given here overrides theirs.
    server.company.deviceSettings[GUARD_ID] = { ...usualDeviceSettings(), gps: { active: true, interval: 30 } };
  },
  places: [
    {
      name: 'LocationModal',
      way: [
        'GPS',
        async (page) => {
          await page.waitForSelector('location-dialog .info-box:not(.warning)'); // tracked
          for (const latitude of [51.3062, 51.3102]) {
            await page.evaluate((to) => window.phone.gps.moveTo({ latitude: to }), latitude);
          }
          await page.waitForSelector('location-dialog li:nth-child(2)');
        },
      ],
    },
  ],
});
