/*
 * Checks which actions a guard is offered for a shift, and what happens when he runs one. The
 * first case builds shifts by hand and compares only the labels, in their order. The second works
 * on a shift from the development server and answers the popup in place of the user, while the
 * toasts are collected in a list.
 */
import { endWork, GUARD, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { SwapRequest } from 'core/module/shifts/SwapRequest';
import { ShiftActions } from 'core/module/shifts/ui/shift/ShiftActions';
import { UserApplication } from 'core/module/shifts/UserApplication';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { UserDAO } from 'core/module/user/UserDAO';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';
import type { DevServer } from 'server/DevServer';

const MINUTE = 60_000;
const FROM_NOWAK = 2010;

/**
 * Times are relative to now, and the shift lasts 480 minutes, which is eight hours. The fields
 * come last, so they can replace anything set before.
 */
function shift(minutesToStart: number, fields: Partial<ShiftCase> = {}): ShiftCase {
  const at = (minutes: number) => ({ stamp: Date.now() + minutes * MINUTE });
  return new ShiftCase({ start: at(minutesToStart), end: at(minutesToStart + 480), ...fields });
}

describe('What a guard can do about a shift', () => {
  let server: DevServer;
  beforeEach(async () => {
    server = await startWork();
    // Without this permission START_SHIFT would never be offered.
    service(UserDAO).getCurrent()!.permissions = { workTimeTrack: true } as never;
  });
  afterEach(() => endWork(server));

  it('follows from whose it is, when it begins, and what was asked already', () => {
    const labels = (shiftCase: ShiftCase) =>
      service(ShiftActions)
        .of(shiftCase)
        .map(({ label }) => label);
    const own = { assignedTo: [{ id: GUARD }] };
    const swap = (fields: Partial<SwapRequest>) => ({
      swapRequest: new SwapRequest({ status: 'proposed', ...fields }),
    });

    // Ten minutes ahead the shift can be started, twenty minutes ahead not yet. The main action
    // stands last.
    expect(labels(shift(10, own))).toEqual(['SWAP_SHIFT', 'START_SHIFT']);
    expect(labels(shift(20, own))).toEqual(['SWAP_SHIFT']);
    expect(labels(shift(10, { ...own, started: true }))).toEqual([]);
    expect(labels(shift(20, { ...own, ...swap({}) }))).toEqual(['WITHDRAW_REQUEST']);
    // Once the swap is pending it can be neither withdrawn nor asked for again, but the shift can
    // still be worked.
    expect(labels(shift(10, { ...own, ...swap({ status: 'pending' }) }))).toEqual(['START_SHIFT']);
    expect(labels(shift(20))).toEqual(['APPLY_FOR_SHIFT']);
    expect(labels(shift(20, { ownApplication: new UserApplication() }))).toEqual([]);
    expect(labels(shift(20, swap({ receiver: { id: GUARD } })))).toEqual(['REJECT_SWAP_REQUEST', 'TAKE_OVER_SHIFT']);
    expect(labels(shift(20, swap({})))).toEqual(['APPLY_FOR_SHIFT']);
    expect(labels(shift(20, swap({ status: 'pending' })))).toEqual([]);

    // With a work time already running, the same shift as in the first check loses its start.
    service(UserDAO).getCurrent()!.timeTrack = new WorkTimeTrack();
    expect(labels(shift(10, own))).toEqual(['SWAP_SHIFT']);
  });

  it('is told when the server has it, and when a colleague was quicker he sees how it stands', async () => {
    const told: unknown[] = [];
    const toasts = service(ToastService);
    vi.spyOn(toasts, 'showLongToast').mockImplementation((key) => void told.push(key));
    vi.spyOn(toasts, 'showShortToast').mockImplementation((key) => void told.push(key));
    const shifts = service(ShiftDAO);
    await shifts.fetchShiftCases();
    // Looked up at each call, so that the checks see the list as it is after a reload.
    const offered = () => shifts.list()!.find(({ id }) => id === FROM_NOWAK)!;
    const run = async (label: string, answer: boolean) => {
      const running = service(ShiftActions)
        .of(offered())
        .find((action) => action.label === label)!
        .run(offered());
      // The action waits for the answer, so it must not be awaited before the popup has been
      // closed.
      await vi.waitFor(() => expect(service(PopupService).open).toHaveLength(1), PATIENCE);
      service(PopupService).open[0].close(answer);
      await running;
    };

    await run('TAKE_OVER_SHIFT', false);
    expect([offered().swapRequest?.status, told]).toEqual(['proposed', []]);

    const [request] = server.company.swapRequests;
    // Changed on the server only: the list still says "proposed" and offers the button, but the
    // server refuses.
    request.status = 'REJECTED';
    await run('TAKE_OVER_SHIFT', true);
    // Taking the entries out leaves the list empty for the last check.
    expect(told.splice(0)).toEqual(['UNEXPECTED_ERROR']);
    await vi.waitFor(() => expect(offered().swapRequest?.status).toBe('rejected'), PATIENCE);

    request.status = 'PROPOSED';
    await shifts.fetchShiftCases();
    // From here on the list cannot be loaded. The success must be told all the same, and "pending"
    // has to come from the request itself.
    server.fail({ kind: 'disconnect', method: 'GET' });
    await run('TAKE_OVER_SHIFT', true);
    expect(told).toEqual(['REQUEST_SENT']);
    expect(offered().swapRequest?.status).toBe('pending');
  });
});
