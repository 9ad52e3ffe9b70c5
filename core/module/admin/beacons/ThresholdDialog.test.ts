/*
 * Tests how the dialog measures, stores and removes the signal strength from which on a beacon
 * counts. Time is faked, and the test sets the average strength on the beacon while the
 * measurement runs, as the scanner would. Thresholds handed over for sending are collected in a
 * list, where undefined stands for a removal. The calls of close show whether the dialog regarded
 * its work as done.
 */
import { TestBed } from '@angular/core/testing';
import { ThresholdDialog } from 'core/module/admin/beacons/ThresholdDialog';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { Log } from 'core/utils/log/Log';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ToastService } from 'core/utils/toast/ToastService';

registerIcons();

describe('The threshold of a beacon', () => {
  // The fake below keeps hold of this one array, so it is emptied between the cases and not
  // replaced.
  const queued: unknown[] = [];
  const modal = { p: new Beacon(), close: vi.fn() };
  const queue = { editSignalThreshold: ({ rssiThreshold }: Beacon) => Promise.resolve(queued.push(rssiThreshold)) };

  // The beacon is exchanged before the dialog is created, because the dialog gets it through the
  // handle. It has id 7 unless a case says otherwise.
  function open(beacon: Partial<Beacon>) {
    modal.p = new Beacon({ id: 7, ...beacon });
    TestBed.configureTestingModule({
      providers: [
        { provide: ModalHandle, useValue: modal },
        { provide: BeaconDAO, useValue: queue },
        { provide: BeaconScanner, useValue: { sync: vi.fn() } },
        { provide: Log, useValue: { error: vi.fn() } },
        { provide: ToastService, useValue: { showLongToast: vi.fn() } },
      ],
    });
    const dialog = TestBed.createComponent(ThresholdDialog);
    return { dialog, screen: dialog.componentInstance };
  }

  beforeEach(() => {
    vi.useFakeTimers();
    vi.clearAllMocks();
    queued.length = 0;
  });
  afterEach(() => vi.useRealTimers());

  it('lies just below what is measured after ten seconds', async () => {
    const { screen } = open({ rssiAvg: -50 });
    screen.record();
    await vi.advanceTimersByTimeAsync(10_000);
    // The time has run out, but nothing is sent yet; that happens with the next tick, a tenth of a
    // second later.
    expect([queued, screen.recordTime]).toEqual([[], 0]);
    modal.p.rssiAvg = -67.35;
    await vi.advanceTimersByTimeAsync(100);
    // One below the last average: -67.35 becomes -68.35. The -50 from the start of the measurement
    // plays no part.
    expect([queued, modal.close.mock.calls]).toEqual([[-68.35], [[true]]]);
  });

  it('is never made of nothing: the measurement goes on until there is a strength, or the dialog closes', async () => {
    const { dialog, screen } = open({});
    screen.record();
    await vi.advanceTimersByTimeAsync(20_000);
    // Twice the usual time has passed without a strength, and the dialog still records.
    expect([queued, screen.recording]).toEqual([[], true]);
    modal.p.rssiAvg = -60;
    // A strength is there now, but the dialog is gone before the next tick, so its timer must not
    // send anything afterwards.
    dialog.destroy();
    await vi.advanceTimersByTimeAsync(20_000);
    expect(queued).toEqual([]);
  });

  it('is taken away, and where there is none nothing is sent', async () => {
    await open({ rssiThreshold: -70, rssiAvg: -60 }).screen.removeSignalThreshold();
    // The average is emptied together with the threshold.
    expect([queued, modal.p.rssiAvg]).toEqual([[undefined], undefined]);
    TestBed.resetTestingModule();
    await open({}).screen.removeSignalThreshold();
    // The second beacon had no threshold: the list still has its one entry, yet the dialog closes
    // with true as after a removal.
    expect([queued.length, modal.close.mock.calls]).toEqual([1, [[true], [true]]]);
  });

  it('stays when its removal could not be stored, and is taken away by the next try', async () => {
    const { screen } = open({ rssiThreshold: -70 });
    // Fails once; the second try reaches the ordinary fake again, which notes the removal.
    vi.spyOn(queue, 'editSignalThreshold').mockRejectedValueOnce(new Error('Disk full'));
    await screen.removeSignalThreshold();
    // The beacon keeps its -70 and the dialog stays open, so that the supervisor can try again.
    expect([modal.p.rssiThreshold, modal.close.mock.calls]).toEqual([-70, []]);
    await screen.removeSignalThreshold();
    expect([queued, modal.close.mock.calls]).toEqual([[undefined], [[true]]]);
  });
});
