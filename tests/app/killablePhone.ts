import { afterEach, beforeEach } from 'vitest';
import { KillableBrowser } from 'phone/testing/KillableBrowser';
import { createServer } from 'server/createServer';
import type { DevServer } from 'server/DevServer';
import { applyDeveloperSettings } from 'tests/app/developerSettings';
import { appAddress } from 'tests/app/startApp';

/** A phone that can die, the address of the app on it, and the server that it talks to. */
interface KillablePhone {
  browser: KillableBrowser;
  address: string;
  server: DevServer;
}

/** Each test of the file, or of the group that calls this, gets a new one. */
export function useKillablePhone(): KillablePhone {
  const phone = {} as KillablePhone;
  beforeEach(async () => {
    phone.server = await createServer({ www: 'dist/www' });
    phone.address = appAddress(await phone.server.listen());
    phone.browser = new KillableBrowser((context) => applyDeveloperSettings(context));
  });
  afterEach(async () => {
    await phone.browser.throwAway();
    await phone.server.close();
  });
  return phone;
}
