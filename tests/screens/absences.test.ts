/*
 * Shows the absences of a guard to lookAtEveryScreen: the list, one absence with its tabs, the
 * editor, and the two notices that a push message opens. Longer ways are built from shorter ones,
 * and a wait for an element follows where the content has to be there before anyone looks.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { goBack, screenRests, tap, tapInPopup } from 'tests/app/guard';
import type { RunningApp } from 'tests/app/startApp';

/**
 * Makes a step that only waits until something matches the selector.
 */
const entry = (selector: string) => (page: Page) => page.waitForSelector(selector);
const list = ['Abwesenheiten', entry('absence')];
/**
 * Opens an absence from the list by a button that has "Urlaub" or a dash in its name.
 */
const week = [...list, /Urlaub|–/, entry('absence-details')];
/**
 * The editor is looked at with a type chosen; the place then waits for its list of facts.
 */
const chooseType = async (page: Page) => {
  await page.click('absence-editor single-choice button');
  await page.locator('select-dialog tap-row', { hasText: 'Urlaub' }).first().locator('button').click();
};

const push =
  (subject: string) =>
  async (page: Page, { server }: RunningApp) => {
    // The message is addressed to a token, so the phone of user 101 must have registered one
    // before the server can push.
    await expect.poll(() => server.company.messageTokens[101]).toBeDefined();
    const { message } = server.push(subject)!;
    await page.evaluate((sent) => window.phone.push.receive(sent), message);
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
      leave: [goBack, (page) => tapInPopup(page, 'Ja'), screenRests],
    },
    {
      name: 'Absence edit',
      way: [...list, (page) => tap(page, /\d\d:\d\d/), 'Bearbeiten', entry('absence-editor fact-list')],
    },
    { name: 'AbsenceNotificationModal', way: [push('HAS_CREATED_ABSENCE_COMMENT'), entry('absence-notice absence')] },
    { name: 'ShiftNotificationModal', way: [push('SHIFT_WAS_ASSIGNED'), entry('shift-notice shift-case')] },
  ],
});
