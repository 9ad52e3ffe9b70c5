/*
 * Checks how many entries fit into the bar and how Header divides them between bar and menu. The
 * first test feeds plain numbers to entriesThatFit. The second renders Header with the real
 * HeaderService, while a Subject plays the screen events and every state counts as logged in.
 */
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

// Widths are added up until they exceed the room: 4 × 70 = 280 fits into 290, but 3 × 70 + 90 =
// 300 does not, so three remain. In the third row 70 + 250 = 320 stops the count at one, although
// the last 70 would still fit.
it.each([
  [290, [70, 70, 70, 70], 4],
  [290, [70, 70, 70, 90], 3],
  [290, [70, 250, 70], 1],
  [undefined, [], 4],
])('a bar of %s px with entries of %j px has room for %i', (room, widths, expected) => {
  expect(entriesThatFit(room, widths)).toBe(expected);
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
    // The repeated alarm and the null add nothing, so six entries exist: four for the bar and two
    // for the menu.
    for (const entry of [debug, alarm, alarm, null]) entries.add(entry);

    const fixture = TestBed.createComponent(Header);
    const element = fixture.nativeElement as HTMLElement;
    const labels = (selector: string) =>
      [...element.querySelectorAll(selector)].map((entry) => entry.textContent.trim());
    expect(element.textContent).toBe('');

    viewEvents.next({ name: 'beforeEnter', view: { state: { name: 'START', level: 1 } } });
    fixture.componentInstance.submenuOpened = true;
    fixture.detectChanges();
    expect(labels('.place:not(.waiting) .entry')).toEqual(['Alarm', 'Cases', 'Memos', 'Beacons']);
    expect(labels('.menu .row')).toEqual(['Sync', 'Debug']);
    // Opening the menu made it the temporary listener of the back button, so going back closes it.
    TestBed.inject(BackButtonService).back();
    expect(fixture.componentInstance.submenuOpened).toBe(false);

    entries.remove(alarm);
    // Debug is missing here because its priority keeps it in the menu, however much room the bar
    // has.
    expect(fixture.componentInstance.candidates.map(({ label }) => label)).toEqual([
      'CASES',
      'MEMOS',
      'Beacons',
      'Sync',
    ]);
  });
});
