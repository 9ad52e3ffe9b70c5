import { TestBed } from '@angular/core/testing';
import { BeaconLoan } from 'core/module/admin/beacons/BeaconLoan';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { BeaconModal } from 'core/module/scannable/checkpoint/beacon/ui/BeaconModal';
import { ScanService } from 'core/module/scannable/ScanService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';

describe('The beacon scanner of a supervisor who sets beacons up', () => {
  let steps: string[];
  let answer: (failure?: string) => void;
  let loan: BeaconLoan;

  beforeEach(() => {
    steps = [];
    const step = (name: string) => Promise.resolve(void steps.push(name));
    const scanner = {
      bScanActive: true,
      stashState: () => step('stash'),
      stopListening: () => step('stop'),
      startListening: ({ isAdmin }: { isAdmin?: boolean }) => step(isAdmin ? 'set up' : 'restore'),
    };
    const fetch = () =>
      new Promise((resolve, reject) => (answer = (failure) => (failure ? reject(failure) : resolve([]))));
    TestBed.configureTestingModule({
      providers: [
        { provide: BeaconScanner, useValue: scanner },
        { provide: BeaconDAO, useValue: { fetch } },
        { provide: BeaconModal, useValue: { addHeader: () => steps.push('entry') } },
        { provide: ScanService, useValue: { restart: () => step('restart') } },
        { provide: Log, useValue: { warn: vi.fn() } },
      ],
    });
    loan = TestBed.inject(BeaconLoan);
  });

  const settled = () => new Promise((resolve) => setTimeout(resolve));

  it('works for the guard again when he leaves, also when the new list of beacons does not come', async () => {
    await loan.begin();
    const end = loan.end();
    await settled();
    expect(steps).toEqual(['stash', 'set up', 'restore']);
    answer('no connection');
    await end;
    expect(steps.slice(3)).toEqual(['restart', 'entry']);
  });

  it.each<{ what: string; comeBack: () => unknown }>([
    { what: 'he is back on the screen', comeBack: () => loan.begin() },
    { what: 'his session has ended', comeBack: () => TestBed.inject(HookService).execute('RESET_APP') },
  ])('is left alone by a late answer when $what', async ({ comeBack }) => {
    await loan.begin();
    const end = loan.end();
    await settled();
    await comeBack();
    answer();
    await end;
    expect(steps).not.toContain('restart');
  });
});
