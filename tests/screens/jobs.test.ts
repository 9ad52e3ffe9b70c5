/*
 * Shows the jobs of a site, their reminders and the agenda. The preparation shapes the schedules
 * so that some jobs are open now and others come later, whatever the time of day. Scanning the tag
 * of the gate brings up jobs that must be done before the guard may go on, so that place finishes
 * them on its way out.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';

/**
 * The tag that is scanned for the place with required jobs.
 */
const GATE = '04D10A01';
const site = ['Objekte', 'Zentrallager'];
const jobs = [...site, 'Aufgaben'];
/**
 * Makes a step that opens the cards of one view. It waits for the first card, because `all()` does
 * not wait and would return an empty list.
 */
const unfold = (view: string) => async (page: Page) => {
  await page.waitForSelector(`${view} fold-card`);
  for (const card of await page.locator(`${view} fold-card .title`).all()) await card.click();
};
const finish = async (page: Page) => {
  // Anchored at the start, so that "Nicht erledigt" does not match.
  await page.locator('jobs-view ion-button', { hasText: /^\s*Erledigt/ }).click();
  await page.waitForSelector('zone-view:not(.ion-page-hidden)');
  await screenRests(page);
};

lookAtEveryScreen({
  user: 'guard',
  prepare: async ({ page, server: { company } }) => {
    // The app looks at its permissions when it is opened again; otherwise it would ask for them over the reminder.
    await page.evaluate(() => window.phone.app.pause());
    // Pausing and resuming counts as opening the app again.
    await page.evaluate(() => window.phone.app.resume());
    const byName = (name: string) => company.jobs.find((job) => job.name === name)!;
    const [defects, light] = [byName('Mängel melden'), byName('Außenlicht prüfen')];
    const daily = { everyMinutes: 1440, amount: 1 };
    // Lets jobs of the first site ask for a position.
    company.zones[0].gpsSettings.job = true;
    // Open all day, and not before midnight.
    light.schedule = { ...daily, openMinutes: 1440, amount: 2 };
    // Open for one minute a day but announced 1440 minutes ahead, which is the whole day between
    // two rounds.
    const later = { ...daily, openMinutes: 1, remindMinutes: 1440 };
    byName('Feuerlöscher prüfen').schedule = later;
    // Copies under new ids: the first loses its form and can be finished directly, the second is a
    // further job for later.
    company.jobs.push(
      { ...defects, id: 451, name: 'Kellerfenster schließen', formId: undefined },
      { ...light, id: 452, name: 'Heizung ablesen', schedule: later },
    );
  },
  places: [
    { name: 'TaskNotificationDialog', way: [unfold('task-reminders')] },
    { name: 'JobsView', way: jobs },
    { name: 'JobsView unfolded', way: [...jobs, unfold('jobs-view')] },
    { name: 'TaskNotDoneDialog', way: [...jobs, unfold('jobs-view'), 'Nicht erledigt'] },
    {
      name: 'JobsView required',
      way: [...site, (page) => page.evaluate((tag) => window.phone.nfc.scan(tag), GATE), unfold('jobs-view')],
      leave: [goBack, (page) => tapInPopup(page, 'OK'), finish],
      only: 'android', // an iPhone reads a tag when it is asked to
    },
    { name: 'AgendaView', way: ['Zeitplan'] },
    { name: 'AgendaTaskDetails', way: ['Zeitplan', 'Außenlicht'] },
    { name: 'AgendaTaskDetails later', way: ['Zeitplan', 'Heizung'] },
    { name: 'ZoneAgenda', way: [...site, 'Zeitplan'] },
  ],
});
