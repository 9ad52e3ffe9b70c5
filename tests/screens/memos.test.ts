/*
 * Registers the places that show memos to a guard, both on the page of a site and in the dialog
 * behind the header button. The constants are pieces of a way, some of them single steps and some
 * lists to be spread, and the places are put together from them.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';

const dialog = (page: Page) => page.locator('app-header button.memos').click();
const atSite = [
  'Objekte',
  'Zentrallager',
  (page: Page) => page.locator('zone-view .row', { hasText: 'Mitteilungen' }).click(),
];
/**
 * The last button of the pagination leads on. Places that need the Sommerfest memo take this step,
 * as it stands on page 2.
 */
const nextPage = (page: Page) => page.locator('pagination ion-button').last().click();
/**
 * Returns a step instead of running one, so that openTab('Anhänge') can stand in a way like any
 * other element.
 */
const openTab = (name: string) => (page: Page) => page.getByRole('tab', { name }).click();
const entry = (selector: string) => (page: Page) => page.waitForSelector(selector);
const onIce = [dialog, 'Glätte auf dem Lkw-Stellplatz'];

lookAtEveryScreen({
  user: 'guard',
  places: [
    { name: 'ZoneMemosView', way: [...atSite, entry('memos-view tap-row')] },
    {
      name: 'ZoneMemoView',
      way: [...atSite, 'Besucher nur noch mit Ausweis', entry('memo-view li')],
    },
    { name: 'MemosModal', way: [dialog, entry('memos tap-row')] },
    { name: 'MemosModal page 2', way: [dialog, entry('memos tap-row'), nextPage, entry('memos >> text=Sommerfest')] },
    { name: 'Memo to confirm', way: [dialog, 'Neuer Schließzylinder am Haupttor'] },
    {
      name: 'Memo comments',
      way: [...onIce, openTab('Kommentare'), entry('memo-comments tap-row'), 'Nowak, A.'],
    },
    {
      name: 'Memo comment form',
      way: [...onIce, openTab('Kommentare'), entry('memo-comments tap-row'), 'Nowak, A.', 'Kommentieren'],
    },
    { name: 'Memo files', way: [...onIce, openTab('Anhänge'), entry('files fold-card')] },
    {
      name: 'Memo without comments',
      way: [dialog, entry('memos tap-row'), nextPage, 'Sommerfest der Fuldawacht', openTab('Kommentare')],
    },
  ],
});
