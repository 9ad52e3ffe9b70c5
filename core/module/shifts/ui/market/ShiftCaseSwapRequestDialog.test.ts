/*
 * Sends a swap request through the dialog class against the development server, once with the
 * connection cut and once with only the answer lost.
 */
import { TestBed } from '@angular/core/testing';
import { endWork, startWork } from 'core/module/testing/guardAtWork';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftCaseSwapRequestDialog } from 'core/module/shifts/ui/market/ShiftCaseSwapRequestDialog';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { service } from 'core/utils/service';
import type { DevServer } from 'server/DevServer';

const TOMORROW = 2006;

describe('Asking for a swap', () => {
  let server: DevServer;
  const modal = { p: {}, close: vi.fn() };
  beforeEach(async () => {
    TestBed.configureTestingModule({ providers: [{ provide: ModalHandle, useValue: modal }] });
    server = await startWork();
  });
  afterEach(() => endWork(server));

  it('ends when the server has the request, also when its answer was lost, and not before', async () => {
    const shifts = service(ShiftDAO);
    modal.p = (await shifts.fetchShiftCases()).find(({ id }) => id === TOMORROW)!;
    // Built without its template; the context is needed because the fields call inject().
    const dialog = TestBed.runInInjectionContext(() => new ShiftCaseSwapRequestDialog());
    dialog.reason = 'Christening';

    // The request does not arrive, so the reloaded shift has no swap request and the dialog stays
    // open.
    server.fail({ kind: 'disconnect', method: 'POST', times: 1 });
    await dialog.save();
    expect(modal.close).not.toHaveBeenCalled();

    // Here the server stores the request. Sending still counts as failed, but the reloaded shift
    // shows the swap, and that closes the dialog.
    server.fail({ kind: 'lostAnswer', method: 'POST', times: 1 });
    await dialog.save();
    expect(modal.close).toHaveBeenCalledOnce();
    expect(server.company.swapRequests.at(-1)).toMatchObject({ shiftCaseId: TOMORROW, reason: 'Christening' });
  });
});
