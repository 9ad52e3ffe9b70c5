import { stringify } from 'flatted';
import type { BrowserContext } from 'playwright-core';

/** Puts a developer's settings on the phone, where the app finds them at its start. */
export async function applyDeveloperSettings(
  context: BrowserContext,
  enable: object = {},
  debug = false,
): Promise<void> {
  // A shift may begin at any time of day: its reminder would stand over the screen that a test looks at.
  const record = stringify({ params: { config: { debug, dev: { enable, disable: { reminders: true } } } } });
  await context.addInitScript((settings) => {
    if (!localStorage.getItem('qlm_debug')) localStorage.setItem('qlm_debug', settings);
  }, record);
}
