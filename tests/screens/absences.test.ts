import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { tap, tapInPopup } from 'tests/app/guard';

const entry = (selector: string) => (page: Page) => page.waitForSelector(selector);
const list = ['Abwesenheiten', entry('absence')];
const week = [...list, /Urlaub|–/, entry('absence-details')];
const chooseType = async (page: Page) => {
  await page.click('absence-editor single-choice button');
  await page.locator('select-dialog tap-row', { hasText: 'Urlaub' }).first().locator('button').click();
};

lookAtEveryScreen({
  user: 'guard',
  places: [
    { name: 'AbsencesView', way: list },
    { name: 'Absence details', way: week },
    {
      name: 'Absence withdraw',
      way: [...week, 'Antrag zurückziehen'],
      leave: [(page) => tapInPopup(page, 'Abbrechen')],
    },
    { name: 'Absence comments', way: [...week, 'Kommentare', entry('comments fold-card')] },
    { name: 'Absence files', way: [...week, 'Anhänge', entry('files2 .row')] },
    { name: 'Absence changes', way: [...week, 'Änderungen', entry('history .card')] },
    {
      name: 'Absence create',
      way: [...list, 'Neue Abwesenheit', chooseType, entry('absence-editor fact-list')],
    },
    {
      name: 'Absence edit',
      way: [...list, (page) => tap(page, /\d\d:\d\d/), 'Bearbeiten', entry('absence-editor fact-list')],
    },
  ],
});
