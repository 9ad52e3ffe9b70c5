/*
 * Shows the cases of a guard, reached from the start screen, from a site and from the button in
 * the header, down to a single job and its comments. The data is enriched first, so that the
 * comments have replies and more than one author. The ways extend one another: a job is reached
 * through its case, and a tab is opened before its content is awaited.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { screenRests } from 'tests/app/guard';
import { layoutFaults } from 'tests/app/look';

// The bar and the first screen have entries of the same names.
const cases = async (page: Page) => {
  // Looked for within the start screen only, then left to come to rest before the next tap.
  await page.locator('start-view .row', { hasText: 'Vorgänge' }).click();
  await screenRests(page);
};
/**
 * Asks for a tab by its role, because other elements bear the name "Dateien" as well.
 */
const files = (page: Page) => page.getByRole('tab', { name: 'Dateien' }).click();
const fence = [cases, 'Zaun hinter Rampe 3'];
/**
 * The same case as in `fence`, but reached through the site.
 */
const atSite = ['Objekte', 'Zentrallager', 'Meine Vorgänge', 'Zaun hinter Rampe 3'];
const job = [...fence, 'Aufgaben', 'Loch mit Bauzaun'];
const entry = (selector: string) => (page: Page) => page.waitForSelector(selector);
/** The longest state of a job, in the largest text on the smallest phone. */
const finished = async (page: Page) => {
  // The finished job must be on the screen before the size changes, or the check would judge a
  // shorter list.
  await page.waitForSelector('case-jobs >> text=Abgeschlossen');
  await page.setViewportSize({ width: 320, height: 844 });
  await page.evaluate(() => (document.documentElement.style.fontSize = '200%'));
  // Polls, since the layout needs a moment to follow the new size; it fails if faults remain.
  await expect.poll(() => layoutFaults(page)).toEqual([]);
};

lookAtEveryScreen({
  user: 'guard',
  // Adds a reply of user 101 to the first comment, a second comment of two lines by the same user,
  // and takes the files from the first incident.
  prepare: ({ server: { company } }) => {
    const [{ comments }] = company.cases;
    const answer = {
      id: 8902,
      authorId: 101,
      created: comments[0].created,
      message: 'Bin an der Pforte.',
      replies: [],
    };
    comments[0].replies.push(answer);
    // The spread copies only the top level: this comment and the reply share one empty `replies`
    // array.
    comments.push({ ...answer, id: 8903, message: 'Das Loch ist gesichert.\nElemente 4 bis 7 stehen davor.' });
    company.incidents[0].files = [];
  },
  places: [
    { name: 'CasesView', way: [cases, entry('cases tap-row')] },
    { name: 'ZoneCasesView', way: ['Objekte', 'Zentrallager', 'Meine Vorgänge'] },
    { name: 'ZoneCase', way: atSite },
    { name: 'ZoneCaseJob', way: [...atSite, 'Aufgaben', 'Loch mit Bauzaun'] },
    { name: 'Case details', way: fence },
    { name: 'Case jobs', way: [...fence, 'Aufgaben', finished] },
    { name: 'Case comments', way: [...fence, 'Kommentare', entry('comments fold-card'), 'Brandt, Jonas'] },
    {
      name: 'Case comment form',
      way: [...fence, 'Kommentare', entry('comments fold-card'), 'Brandt, Jonas', 'Bearbeiten'],
    },
    { name: 'Case incidents', way: [...fence, 'Ereignisse', entry('case-incidents .card')] },
    { name: 'Case files', way: [...fence, files, entry('files2 .row')] },
    { name: 'Case changes', way: [...fence, 'Änderungen', entry('history .card')] },
    { name: 'Case job', way: job },
    { name: 'Case job new comment', way: [...job, 'Kommentare', 'Neuer Kommentar'] },
    {
      name: 'CasesModal',
      way: [(page) => page.locator('app-header button.cases').click(), 'Fundsache', entry('cases-dialog fact-list')],
    },
  ],
});
