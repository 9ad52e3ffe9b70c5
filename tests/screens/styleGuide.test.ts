/*
 * Registers the places of the style guide, with the styleGuide option set. The ways start at
 * 'Styleguide', pick a page by its label and in some cases go on to a dialog or popup there. Where
 * a label is no help, clickFirst, openAllCards or a locator does the click.
 */
import type { Page } from 'playwright-core';
import { lookAtEveryScreen } from 'tests/app/everyScreen';

/**
 * Playwright's click throws when a selector matches more than one element, so first() is needed on
 * a page that may hold several fields of a kind.
 */
const clickFirst = (selector: string) => (page: Page) => page.locator(selector).first().click();

// Unlike its neighbours, 'multiple choice' presses nth(1), the second button of that kind.
lookAtEveryScreen({
  user: 'guard',
  styleGuide: true,
  places: [
    { name: 'STYLE_GUIDE', way: ['Styleguide'] },
    { name: 'STYLE_GUIDE_FORM', way: ['Styleguide', 'Formulare'] },
    { name: 'STYLE_GUIDE_LIST', way: ['Styleguide', 'Listen'] },
    { name: 'STYLE_GUIDE_POPUP', way: ['Styleguide', 'Popups'] },
    { name: 'SimpleModal', way: ['Styleguide', 'Popups', 'Einfaches Dialog-Fenster'] },
    { name: 'LongListDialog', way: ['Styleguide', 'Popups', 'Tausend Zeilen in einem Dialog'] },
    { name: 'STYLE_GUIDE_CARDS', way: ['Styleguide', 'Karten', openAllCards] },
    { name: 'STYLE_GUIDE_TABS', way: ['Styleguide', 'Tabs', 'Mit 2x Footer'] },
    { name: 'six tabs', way: ['Styleguide', 'Tabs', 'Mit Badge', 'Zwei Tabs mehr', 'Vom Ende her'] },
    { name: 'STYLE_GUIDE_BUTTONS', way: ['Styleguide', 'Buttons'] },
    { name: 'full bar', way: ['Styleguide', 'Buttons', 'Fünf Einträge mehr in der Leiste'] },
    { name: 'STYLE_GUIDE_INFO_BOXES', way: ['Styleguide', 'Infos'] },
    { name: 'camera dialog', way: ['Styleguide', 'Formulare', 'One Liner'] },
    { name: 'DateDialog', way: ['Styleguide', 'Formulare', clickFirst('date-picker button')] },
    { name: 'time popup', way: ['Styleguide', 'Formulare', clickFirst('time-picker button')] },
    { name: 'single choice', way: ['Styleguide', 'Formulare', clickFirst('single-choice button')] },
    {
      name: 'multiple choice',
      way: ['Styleguide', 'Formulare', (page) => page.locator('multiple-choice button').nth(1).click()],
    },
    { name: 'SignaturePadModal', way: ['Styleguide', 'Formulare', clickFirst('signature-field button')] },
  ],
});

async function openAllCards(page: Page): Promise<void> {
  // The titles are counted once, before the first click, so those that appear only when a card
  // opens do not lengthen the loop.
  for (const card of await page.locator('.screen > fold-card button.title').all()) await card.click();
}
