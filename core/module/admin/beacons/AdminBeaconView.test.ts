/*
 * Plays through the assignment of a beacon with fakes for server, dialogs, navigation and scanner.
 * The test holds the ends of the open promises: close settles the dialog opened last, answer
 * settles the request sent last. So it can choose what happens between the saving and the reply,
 * such as another dialog, another screen or a lost signal. The list of open dialog names shows
 * what the supervisor would have before him.
 */
import { TestBed } from '@angular/core/testing';
import { AdminBeaconView } from 'core/module/admin/beacons/AdminBeaconView';
import { BeaconLoan } from 'core/module/admin/beacons/BeaconLoan';
import { orderByFetched } from 'core/module/admin/beacons/orderByFetched';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';

it('Beacons without a site come first, and each group keeps its order', () => {
  // B has an id and therefore moves behind C, while A stays before C as it was.
  const beacons = [{ name: 'A' }, { name: 'B', id: 1 }, { name: 'C' }];
  expect(orderByFetched(beacons)?.map(({ name }) => name)).toEqual(['A', 'C', 'B']);
});

describe('A beacon that gets a site', () => {
  // Both objects are shared by all cases of this group; the first one gets an id in some of them,
  // which is why it is taken away again before each case.
  const [first, next] = ['C4:01', 'C4:02'].map((mac) => new Beacon({ mac, classifier: mac, registered: true }));
  let view: AdminBeaconView;
  let screen: string;
  let dialogs: string[];
  let close: (result?: true) => void;
  let answer: (reply: object) => void;
  const alert = vi.fn();
  const go = vi.fn();
  // A timer fires after the waiting promise steps have run, so the view has done all it can by
  // then.
  const settled = () => new Promise((resolve) => setTimeout(resolve));

  beforeEach(() => {
    vi.clearAllMocks();
    [dialogs, screen] = [[], 'ADMIN_BEACONS'];
    first.id = undefined;
    const modals = {
      ask: ({ name }: { name: string }) => {
        dialogs.push(name);
        // Stays open until the test calls close; without an argument it resolves with undefined,
        // which means not confirmed.
        return new Promise((resolve) => {
          close = (result) => {
            dialogs.pop();
            resolve(result);
          };
        });
      },
      isOpen: () => dialogs.length > 0,
      close: () => close(),
    };
    const states = {
      is: (name: string) => name === screen,
      // The site comes as text here, and the view has to make a number of it before it saves.
      getParams: () => ({ zoneId: '11', tourId: 3, tour: { name: 'Night' } }),
      go,
    };
    // The list holds the very objects that the tests use, because the view compares by identity to
    // see whether a beacon is still heard.
    const scanner = { oList: { 'C4:01': first, 'C4:02': next }, aList: [], getDependencies: () => [], sync: vi.fn() };
    TestBed.configureTestingModule({
      providers: [
        { provide: BeaconDAO, useValue: { saveBeacon: () => new Promise((resolve) => (answer = resolve)) } },
        { provide: BeaconLoan, useValue: { begin: vi.fn(), end: vi.fn() } },
        { provide: BeaconScanner, useValue: scanner },
        { provide: ModalService, useValue: modals },
        { provide: PopupService, useValue: { create: alert } },
        { provide: StateService, useValue: states },
        { provide: ToastService, useValue: { showLongToast: vi.fn() } },
      ],
    });
    view = TestBed.runInInjectionContext(() => new AdminBeaconView());
    // Nothing calls the screen's hooks here, and without this one there would be no site to save
    // to and no listener for lost beacons.
    view.beforeEnter();
  });

  async function assign(beacon: Beacon): Promise<void> {
    // Not awaited, as it ends only after the server's answer, which the test gives later. The
    // dialog is nevertheless open on the next line, since the method runs up to its first wait at
    // once.
    void view.openDialog(beacon);
    close(true);
    await settled();
  }

  it('is asked for its threshold, and then becomes a point of the tour', async () => {
    await assign(first);
    answer({ result: { createId: 9 } });
    await settled();
    // The answer brings id 9, and with an id the same beacon now gets the other dialog.
    expect([first.id, dialogs]).toEqual([9, ['ThresholdDialog']]);
    close(true);
    await settled();
    expect(go).toHaveBeenCalledExactlyOnceWith(
      'ADMIN_TOUR_POINT_CREATE_FROM_TAG',
      expect.objectContaining({ tourId: 3, checkPoint: first }),
    );
  });

  it('leaves the next one its dialog when the server answers late', async () => {
    await assign(first);
    void view.openDialog(next);
    answer({ result: { createId: 9 } });
    await settled();
    // The first beacon still receives its id, but no threshold dialog pushes itself over the one
    // for the next beacon.
    expect([first.id, view.selectedBeacon, dialogs]).toEqual([9, next, ['AssignBeaconDialog']]);
  });

  it('says nothing more after the screen was left, and tells when another site has it', async () => {
    await assign(first);
    answer({ result: null, error: { msg: 'DUPLICATE' } });
    await settled();
    expect([alert.mock.calls.length, dialogs]).toEqual([1, []]);
    await assign(first);
    screen = 'START';
    answer({ result: null, error: { msg: 'DUPLICATE' } });
    await settled();
    // Still the one alert from the first refusal; the second refusal arrived when the screen was
    // no longer shown.
    expect(alert).toHaveBeenCalledOnce();
  });

  it('loses its dialog when it is not heard any more', () => {
    void view.openDialog(first);
    // The open dialog belongs to a beacon with another classifier, so this loss must not touch it.
    TestBed.inject(HookService).execute('BLUETOOTH_ADVERTISEMENT_REMOVED', next);
    expect(dialogs).toHaveLength(1);
    TestBed.inject(HookService).execute('BLUETOOTH_ADVERTISEMENT_REMOVED', first);
    expect(dialogs).toEqual([]);
  });
});
