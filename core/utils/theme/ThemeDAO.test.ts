/*
 * Follows the theme through start, login and choice by looking at a link element in the head and
 * at two records in localStorage, one for the phone and one for user 7. Each start builds new
 * services, as a new page load would, while the link and the records stay until the test ends.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';
import { ThemeDAO, startTheme } from 'core/utils/theme/ThemeDAO';

const PACKAGED = 'http://localhost/assets/css/themes/dark/dark.css?170';

describe('The theme', () => {
  let sheet: HTMLLinkElement;

  beforeEach(() => {
    localStorage.clear();
    sheet = document.head.appendChild(document.createElement('link'));
    sheet.rel = 'stylesheet';
    sheet.href = PACKAGED;
  });
  afterEach(() => {
    sheet.remove();
    localStorage.clear();
  });

  function start(): void {
    TestBed.resetTestingModule().configureTestingModule({ providers: testStorage({ user: () => ({ id: 7 }) }) });
    startTheme();
  }
  const logIn = () => service(HookService).execute('LOGIN_COMPLETE');
  const stored = () => [localStorage.getItem('qlm_theme'), localStorage.getItem('qlm_user_7_theme')];

  it('is dark at first, and afterwards what was chosen last', () => {
    start();
    // A start writes the default for the phone alone; the user's record stays null until he logs
    // in.
    expect([sheet.href, ...stored()]).toEqual([PACKAGED, '["dark"]', null]);
    logIn();
    service(ThemeDAO).saveUserTheme('light');
    expect(sheet.href).toBe('http://localhost/assets/css/themes/light/light.css?170');
    expect(stored()).toEqual(['["light"]', '["light"]']);

    // A new ThemeDAO takes the sheet to be the dark one until it has applied a theme, so the link
    // must go back to the packaged address first.
    sheet.href = PACKAGED; // the page is loaded anew
    start();
    expect(sheet.href).toContain('/light/light.css');
  });

  it('follows the user who logs in, and stays when he has gone', () => {
    localStorage.setItem('qlm_theme', '["light"]');
    start();
    expect(service(ThemeDAO).isDark).toBe(false);
    // User 7 has no record yet, so the login stores and applies dark for him. The phone's record
    // stays light.
    logIn();
    expect([sheet.href, service(ThemeDAO).isDark]).toEqual([PACKAGED, true]);
    expect(stored()).toEqual(['["light"]', '["dark"]']);
  });

  // The first record can be parsed but names no theme, the second is not valid JSON. Both count as
  // missing, and the default is written over them.
  it.each(['["blue"]', '[{'])('is dark when the record is damaged: %s', (record) => {
    localStorage.setItem('qlm_theme', record);
    start();
    expect([sheet.href, stored()[0]]).toEqual([PACKAGED, '["dark"]']);
  });

  it('leaves the folder of an installed update alone', () => {
    // This folder contains both "/themes/" and "dark". Only what follows the last "/themes/" may
    // change, or the address would lead nowhere.
    const folder = 'http://localhost/_app_file_/data/themes/auto-update-9darkZ';
    sheet.href = `${folder}/assets/css/themes/dark/dark.css?170`;
    start();
    service(ThemeDAO).saveUserTheme('light');
    expect(sheet.href).toBe(`${folder}/assets/css/themes/light/light.css?170`);
  });
});
