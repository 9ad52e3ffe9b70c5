/*
 * Registers the set-up dialog as it meets a guard who has refused notifications for good.
 */
import { lookAtEveryScreen } from 'tests/app/everyScreen';

lookAtEveryScreen({
  user: 'guard',
  prepare: ({ page }) => page.evaluate(() => window.phone.permissions.set({ notifications: 'deniedAlways' })),
  places: [{ name: 'BootstrapModal', way: [(page) => page.waitForSelector('setup-dialog bootstrap-plugin .card')] }],
});
