/*
 * Renders the start screen for a given user and compares the texts of its rows, card by card. The
 * user comes from a replaced UserDAO, while the menu and its conditions are the real ones.
 */
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { StartController } from 'core/module/start/StartController';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { Config } from 'core/utils/config/Config';
import { service } from 'core/utils/service';

/**
 * In the order of the screen, since the test compares the whole list. Logout is a row as well,
 * though it is no entry of MENU.
 */
const FOR_EVERYONE = ['Sites', 'Schedule', 'Visitor counter', 'Settings', 'Logout'];

describe('The start screen', () => {
  let page: ComponentFixture<StartController>;

  function show(user: Partial<User>): void {
    TestBed.configureTestingModule({ providers: [{ provide: UserDAO, useValue: { getCurrent: () => user } }] });
    page = TestBed.createComponent(StartController);
  }

  function entries(): string[][] {
    // The tests change the user in place, which Angular does not notice by itself, so the view is
    // marked before it is rendered again.
    page.changeDetectorRef.markForCheck();
    page.detectChanges();
    const cards = [...(page.nativeElement as HTMLElement).querySelectorAll('.list')];
    return cards.map((card) => [...card.querySelectorAll('.row')].map(({ textContent }) => textContent.trim()));
  }

  it('offers what everybody may do, and the work time as soon as one runs', () => {
    const user = new User({ id: 1 });
    show(user);
    expect(entries().flat()).toEqual(FOR_EVERYONE);
    // The same page is rendered again: the entry has to appear without the screen being opened
    // anew.
    user.timeTrack = new WorkTimeTrack();
    expect(entries().flat()).toContain('Worktime Tracking');
  });

  it('offers the rest by the rights of the user and the modules of the company', () => {
    // Starts from the default permissions, so that the rights not named here keep their values.
    const permissions = { ...new User().permissions!, admin: true, files: true, keys: true, workTimeTrack: true };
    show(new User({ id: 1, permissions, modules: { roster: true, cases: true } }));
    // The style guide depends on the configuration and not on the user. Setting it after show() is
    // early enough, as the rows are first rendered in entries().
    service(Config).stage.dev.enable.styleGuide = true;
    expect(entries()).toEqual([
      ['Sites', 'Worktime Tracking', 'Schedule', 'Cases'],
      ['Absences', 'Shifts'],
      ['Files', 'Key Management', 'Styleguide', 'Visitor counter', 'Administration', 'Settings'],
      ['Logout'],
    ]);
  });
});
