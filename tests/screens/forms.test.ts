/*
 * Looks at a form empty, filled from earlier entries, and at the question that appears on leaving
 * it. Every place starts from the jobs of a site and has to discard its entries on the way out.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tapInPopup } from 'tests/app/guard';

/**
 * Waits for the form on a visible page and for the screen to rest, as later steps scroll and tap
 * in it.
 */
const open = [
  (page: Page) => page.locator('jobs-view task .title', { hasText: 'Mängel melden' }).last().click(),
  'Formular ausfüllen',
  (page: Page) => page.waitForSelector('form-view:not(.ion-page-invisible) form'),
  screenRests,
];
const discard = async (page: Page) => {
  await tapInPopup(page, 'Eingaben verwerfen');
  await screenRests(page);
};
/**
 * Going back only raises the question; discard() answers it.
 */
const leave = [goBack, discard];

lookAtEveryScreen({
  user: 'guard',
  prepare: ({ server: { company } }) => {
    const [form] = company.forms;
    // A long description shows whether the text wraps.
    form.formFields[1].description = 'Der Tag, an dem der Mangel zum ersten Mal aufgefallen ist, nicht der von heute';
  },
  home: { view: 'jobs-view', way: ['Objekte', 'Zentrallager', 'Aufgaben'] },
  places: [
    { name: 'FormView', way: open, leave },
    {
      name: 'FormView filled',
      way: [
        ...open,
        'Frühere Eingaben',
        (page) => page.locator('select-dialog .title').first().click(),
        screenRests,
        (page) => page.waitForSelector('form-view .row:has-text("Nowak")'),
        (page) => page.locator('form-view ion-button').last().scrollIntoViewIfNeeded(),
      ],
      leave,
    },
    { name: 'FormView leaving', way: [...open, goBack], leave: [discard] },
  ],
});
