/*
 * Takes one screen through three states against the development server: not loaded, failed and
 * loaded. The tab is empty in all of them, so the text of the empty list depends on the outcome of
 * the load alone.
 */
import { TestBed } from '@angular/core/testing';
import { endWork, startWork } from 'core/module/testing/guardAtWork';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCasesView } from 'core/module/shifts/ui/ShiftCasesView';
import { service } from 'core/utils/service';
import { useLanguage } from 'core/utils/translation/translate';
import type { DevServer } from 'server/DevServer';

describe('The shifts on the screen', () => {
  let server: DevServer;
  beforeEach(async () => {
    useLanguage('en_us');
    server = await startWork();
  });
  afterEach(() => endWork(server));

  it('are only said to be none when the server has said so', async () => {
    // All that a login loads.
    await service(ShiftDAO).fetchMyShiftCases();
    // Keeps the tab of swap requests empty even after the load that succeeds.
    server.company.swapRequests.length = 0;
    const screen = TestBed.createComponent(ShiftCasesView);
    const view = screen.componentInstance;
    view.tab = view.requests;
    const text = () => {
      // Renders first, so that the text belongs to the current state.
      screen.detectChanges();
      return (screen.nativeElement as HTMLElement).querySelector('empty-list')?.textContent.trim();
    };
    expect(text()).toBeUndefined();

    server.fail({ kind: 'disconnect' });
    await expect(view.fetch()).rejects.toBeDefined();
    expect(text()).toBe('Connection error, please try again.');

    server.recover();
    await view.fetch();
    expect(text()).toBe('No entries found');
  });
});
