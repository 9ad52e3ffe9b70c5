import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ScreenAddress } from 'core/utils/navigation/ScreenAddress';
import { Screens } from 'core/utils/navigation/Screens';
import { Platform } from 'core/utils/platform/Platform';

@Component({ template: '' })
class Page {}

describe('The address in a desktop browser', () => {
  let screens: Screens;

  async function start(hash: string, isBrowser = true): Promise<void> {
    history.replaceState(null, '', hash || '#');
    TestBed.configureTestingModule({ providers: [{ provide: Platform, useValue: { isBrowser } }] });
    screens = TestBed.inject(Screens);
    const page = { component: Page };
    screens.register({ LOGIN: page, START: page, HELP_DIAGNOSIS: page, ZONE: page, ZONE_TIME_TRACK: page });
    TestBed.inject(ScreenAddress).start();
    await settle();
  }

  const settle = () => new Promise((resolve) => setTimeout(resolve));

  it.each([
    ['', 'LOGIN'],
    ['#/nowhere', 'LOGIN'],
    ['#/help/diagnosis', 'HELP_DIAGNOSIS'],
    ['#/start', 'LOGIN'],
  ])('opens the app at "%s" with %s: nobody is logged in yet', async (hash, screen) => {
    await start(hash);
    expect(screens.current?.name).toBe(screen);
  });

  it('follows the screen, and leads to a screen when somebody types its path', async () => {
    await start('');
    await screens.go('ZONE', { zoneId: 'a/b' });
    expect(location.hash).toBe('#/zone/a%2Fb');
    for (const [path, name, params] of [
      ['/zone/5%', 'ZONE', { zoneId: '5%', cached: false }],
      ['/zone/timetrack', 'ZONE_TIME_TRACK', {}],
    ] as const) {
      location.hash = path;
      await settle();
      await settle();
      expect([screens.current?.name, screens.params]).toEqual([name, params]);
    }
  });

  it('is left alone on a phone', async () => {
    await start('#/help/diagnosis', false);
    expect([screens.current?.name, location.hash]).toEqual(['LOGIN', '#/help/diagnosis']);
  });
});
