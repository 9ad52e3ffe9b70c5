import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { Header } from 'core/module/header/Header';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { entriesThatFit } from 'core/module/header/entriesThatFit';
import { BackButtonService } from 'core/utils/BackButtonService';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';

it.each([
  [360, [60, 60, 60], 16, 4],
  [360, [], 16, 3],
  [390, [70, 250, 70], 16, 4],
  [320, [], 32, 1],
  [undefined, [], 16, 4],
])('a bar of %s px with entries of %j px at text size %i has room for %i', (width, drawn, textSize, expected) => {
  expect(entriesThatFit(width, drawn, textSize)).toBe(expected);
});

describe('The bar at the top', () => {
  beforeAll(registerIcons);

  it('shows the most important entries, and the others in its menu', () => {
    const viewEvents = new Subject();
    TestBed.configureTestingModule({
      providers: [
        { provide: Screens, useValue: { viewEvents } },
        { provide: StateService, useValue: { isLoggedIn: () => true } },
      ],
    });
    const entries = TestBed.inject(HeaderService);
    const debug = new HeaderEntry({ label: 'Debug', priority: 0 });
    const alarm = new HeaderEntry({ label: 'ALARM', priority: 40 });
    for (const label of ['CASES', 'MEMOS', 'Beacons', 'Sync']) entries.add(new HeaderEntry({ label }));
    for (const entry of [debug, alarm, alarm, null]) entries.add(entry);

    const fixture = TestBed.createComponent(Header);
    const element = fixture.nativeElement as HTMLElement;
    const labels = (selector: string) =>
      [...element.querySelectorAll(selector)].map((entry) => entry.textContent.trim());
    expect(element.textContent).toBe('');

    viewEvents.next({ name: 'beforeEnter', view: { state: { name: 'START', level: 1 } } });
    fixture.componentInstance.submenuOpened = true;
    fixture.detectChanges();
    expect(labels('.entry')).toEqual(['Alarm', 'Cases', 'Memos', 'Beacons']);
    expect(labels('.menu .row')).toEqual(['Sync', 'Debug']);
    TestBed.inject(BackButtonService).back();
    expect(fixture.componentInstance.submenuOpened).toBe(false);

    entries.remove(alarm);
    expect(fixture.componentInstance.barEntries.map(({ label }) => label)).toEqual([
      'CASES',
      'MEMOS',
      'Beacons',
      'Sync',
    ]);
  });
});
