/*
 * Registers the help screens and the settings screens in two runs, the first without a user and
 * the second as guard.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { openScreen } from 'tests/app/developerTools';
import { tapInPopup } from 'tests/app/guard';

/**
 * Scrolls to the last li inside the element named by view, so that the end of a long list is on
 * the screen.
 */
const showLastEntry = (view: string) => (page: Page) => page.locator(`${view} li`).last().scrollIntoViewIfNeeded();

// HelpView reset stops at the question and leaves with 'Nein', because 'Ja' would carry out the
// reset and reload the page.
lookAtEveryScreen({
  places: [
    { name: 'HelpView', way: ['Probleme', showLastEntry('help-view')] },
    {
      name: 'HelpView reset',
      way: ['Probleme', 'zurücksetzen', (page) => page.waitForSelector('[role=alertdialog]')],
      leave: [(page) => tapInPopup(page, 'Nein')],
    },
    { name: 'AboutView', way: ['Probleme', 'Über'] },
    { name: 'FeedbackView', way: ['Probleme', 'Fehler melden'] },
    {
      name: 'StatusView',
      way: ['Probleme', (page) => openScreen(page, 'HELP_DIAGNOSIS'), (page) => page.waitForSelector('status-view')],
    },
  ],
});

lookAtEveryScreen({
  user: 'guard',
  places: [
    { name: 'SettingsView', way: ['Einstellungen'] },
    { name: 'Settings about', way: ['Einstellungen', 'Über'] },
    { name: 'Settings feedback', way: ['Einstellungen', 'Fehler melden'] },
    { name: 'CameraSettingsView', way: ['Einstellungen', 'Kamera'], only: 'android' },
    { name: 'SoundSettingsView', way: ['Einstellungen', 'Ton'], only: 'android' },
  ],
});
