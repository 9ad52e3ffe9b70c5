/*
 * Checks against a development server what happens to the running time when a user leaves a site.
 * Each test opens a site, starts its time, lets a ZoneView ask its question and answers or closes
 * the popup by hand. The view is built directly in an injection context, so neither its template
 * nor its enter and leave hooks take part.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { endWork, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { ZoneView } from 'core/module/zone/view/ZoneView';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import type { DevServer } from 'server/DevServer';

@Component({ template: '' })
class AnyScreen {}

const [WAREHOUSE, TRANSSHIPMENT] = [11, 12];

let server: DevServer;

beforeEach(async () => {
  server = await startWork();
  // Without this permission ZoneExit lets the user go at once, and no popup would ever open.
  service(UserDAO).getCurrent()!.permissions!.zoneTimeTrack = true;
  // There is no preloader, so open has to load the site itself before it goes to the screen.
  const parts = { component: AnyScreen, preloader: undefined };
  service(Screens).register({ ZONES: parts, ZONE: parts });
});
afterEach(() => endWork(server));

const open = async (id: number) => {
  // The canceller is a promise that never settles, so nothing cancels the request.
  const zone = await service(ZoneDAO).get({ id }, new Promise(() => undefined));
  await service(StateService).go(State.ZONE, { zoneId: id }, { fast: true });
  return zone;
};

it('The time that still runs at a site is stopped there, though a tag has led to the next site meanwhile', async () => {
  const times = service(ZoneTimeTrackDAO);
  const left = await open(WAREHOUSE);
  await times.start();
  // Built while the warehouse is current, so the view holds that site and the params of its
  // screen. The promise is kept and awaited only after the popup has been answered.
  const leaving = TestBed.runInInjectionContext(() => new ZoneView()).goBack();
  await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1), PATIENCE);

  // Changes the current site and the screen's params while the question about the warehouse is
  // still open.
  const next = await open(TRANSSHIPMENT);
  await times.start();
  service(PopupService).open[0].close(true);
  await leaving;
  // The time at the warehouse is gone and the one at the next site runs on. The state is still
  // ZONE because goBack found other params than its own and took no step back.
  expect([left.timeTrack, !!next.timeTrack, service(StateService).getState()]).toEqual([null, true, State.ZONE]);
  const clocked = () => server.requests.map(({ route }) => route).filter((route) => route.startsWith('zonetimetrack/'));
  // The stop must name 11, the site that was left, although 12 is the current one by then.
  const all = ['11/start', '12/start', '11/stop'].map((step) => `zonetimetrack/zone/${step}`);
  await vi.waitFor(() => expect(clocked()).toEqual(all), PATIENCE);
});

it('An alarm that closes the question about the time at the site is no answer', async () => {
  await open(WAREHOUSE);
  await service(ZoneTimeTrackDAO).start();
  // No site id is passed, which differs from 11, so the view does ask.
  const leaving = TestBed.runInInjectionContext(() => new ZoneView()).mayLeave();
  await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1), PATIENCE);
  // Closed without a value: confirmed stays undefined, which ZoneExit takes as a no to leaving.
  service(PopupService).open[0].close();
  expect(await leaving).toBe(false);
});
