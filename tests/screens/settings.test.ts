import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';
import { tapInPopup } from 'tests/app/guard';

const showLastEntry = (view: string) => (page: Page) => page.locator(`${view} li`).last().scrollIntoViewIfNeeded();

lookAtEveryScreen({
  places: [
    { name: 'HelpView', way: ['Probleme', showLastEntry('help-view')] },
    {
      name: 'HelpView reset',
      way: ['Probleme', 'zurücksetzen', (page) => page.waitForSelector('[role=alertdialog]')],
      leave: [(page) => tapInPopup(page, 'Nein')],
    },
    { name: 'AboutView', way: ['Probleme', 'Über'] },
  ],
});

lookAtEveryScreen({
  user: 'guard',
  places: [
    { name: 'SettingsView', way: ['Einstellungen'] },
    { name: 'CameraSettingsView', way: ['Einstellungen', 'Kamera'], only: 'android' },
    { name: 'SoundSettingsView', way: ['Einstellungen', 'Ton'], only: 'android' },
  ],
});
