import { TestBed } from '@angular/core/testing';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { BeaconDialog } from 'core/module/scannable/checkpoint/beacon/ui/BeaconDialog';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { Screens } from 'core/utils/navigation/Screens';
import { State, type StateName } from 'core/utils/navigation/State';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';

it('The list of beacons leads to another site, but nobody away from his walk', () => {
  registerIcons();
  const [gate, ramp] = ['gate', 'ramp'].map((id) => new Beacon({ classifier: id, parent: { id: 12 }, jobs: true }));
  const heard = { oList: { gate, ramp }, oLocked: { ramp: { scan: '22:15:00' } }, aHistory: [], oTimeTrack: {} };
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => ({ id: 7 }) }),
      { provide: BeaconScanner, useValue: heard },
      { provide: ModalHandle, useValue: {} },
      { provide: ZoneDAO, useValue: { getCurrent: () => ({ id: 11 }) } },
    ],
  });
  const screens = service(Screens);
  const offered = (screen: StateName, hasEnded: boolean) => {
    screens.current = screens.find(screen);
    screens.shown = { hasEnded: () => hasEnded };
    const dialog = TestBed.createComponent(BeaconDialog);
    dialog.detectChanges();
    const buttons = (dialog.nativeElement as HTMLElement).querySelectorAll('.card ion-button');
    return [...buttons].map(({ textContent }) => textContent.trim());
  };
  expect(offered(State.ZONE, false)).toEqual(['Switch to site', 'List Tasks']);
  expect(offered(State.ZONE_TOUR, false)).toEqual(['List Tasks']);
  expect(offered(State.ZONE_TOUR, true)).toEqual(['Switch to site', 'List Tasks']);
});
