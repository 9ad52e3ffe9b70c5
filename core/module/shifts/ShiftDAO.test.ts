/*
 * Checks how the clock and the current user decide which shifts are marked as started, come next
 * or have unfinished tasks, and how applications are mapped. The clock stands at 07:50 UTC on the
 * test day, so the expectations follow from the hours given to each shift. The user is one object
 * that is not reset between tests: a time track set in the first test is still there in the later
 * ones.
 */
import { TestBed } from '@angular/core/testing';
import { nextShiftCases } from 'core/module/shifts/nextShiftCases';
import { ShiftCase } from 'core/module/shifts/ShiftCase';
import { ShiftCaseMapper } from 'core/module/shifts/ShiftCaseMapper';
import { ShiftDAO } from 'core/module/shifts/ShiftDAO';
import { ShiftSessionStorage } from 'core/module/shifts/ShiftSessionStorage';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import { Tour } from 'core/module/task/tour/Tour';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { User } from 'core/module/user/User';
import { UserDAO } from 'core/module/user/UserDAO';
import { registerDataClasses } from 'core/start/models';
import { service } from 'core/utils/service';
import { testStorage } from 'core/utils/storage/testing/storage';

const user = new User({ id: 101 });
const at = (time: string) => `2026-03-02T${time}`;

/**
 * Goes through the mapper, so the hours count as UTC like those from the server. The shift belongs
 * to the current user unless `assigned` says otherwise.
 */
function shift(id: number, start: string, end: string, assigned = [{ id: 101 }]): ShiftCase {
  return service(ShiftCaseMapper).map({ id, start: at(start), end: at(end), assigned });
}

beforeEach(() => {
  registerDataClasses();
  // With 15 minutes of leeway a shift from 08:00 can be begun already, one from 13:00 cannot.
  vi.useFakeTimers({ now: new Date(`${at('07:50:00')}Z`) });
  TestBed.configureTestingModule({
    providers: [...testStorage({ user: () => user }), { provide: UserDAO, useValue: { getCurrent: () => user } }],
  });
});

afterEach(() => vi.useRealTimers());

describe('A shift', () => {
  // 06:00 less 15 minutes is 05:45:00.000. The comparison is strict, so clocking in at that very
  // millisecond does not count, but one later does.
  it.each([
    ['05:45:00.000', undefined],
    ['05:45:00.001', true],
    ['07:00:00.000', true],
  ])('from 06:00 is worked by who clocked in at %s: %s', (clockedIn, started) => {
    user.timeTrack = new WorkTimeTrack({ start: `${at(clockedIn)}Z` });
    const [early] = service(ShiftDAO).updateCases([shift(1, '06:00:00', '14:00:00')]);
    expect(early.started).toBe(started);
    // `updateCases` also writes the started shifts into the time track.
    expect(user.timeTrack.shiftCases).toEqual(started ? [early] : []);
  });

  it('comes next when it can be begun, else when none begins earlier', () => {
    const next = (...cases: ShiftCase[]) => nextShiftCases(cases, user).map(({ id }) => id);
    const over = shift(1, '01:00:00', '07:00:00');
    const soon = shift(2, '08:00:00', '12:00:00');
    const others = shift(3, '08:00:00', '12:00:00', [{ id: 7 }]);
    const [later, together, evening] = [4, 5, 6].map((id) => shift(id, id === 6 ? '18:00:00' : '13:00:00', '22:00:00'));
    const running = shift(7, '06:00:00', '14:00:00');
    expect(next(over, running, later)).toEqual([7]);
    // The colleague's shift is passed over, and the one that can be begun wins although it stands
    // last.
    expect(next(over, others, later, soon)).toEqual([2]);
    // None can be begun yet, so both that start at 13:00 come next and the one at 18:00 is left
    // out.
    expect(next(over, later, together, evening)).toEqual([4, 5]);
    expect(next(over, others)).toEqual([]);
  });

  it('is next for the tasks of a site as soon as it was loaded', async () => {
    const shifts = service(ShiftDAO);
    expect(shifts.getNext()).toEqual([]);
    const [early, late] = [shift(1, '08:00:00', '12:00:00'), shift(2, '13:00:00', '22:00:00')];
    // Not awaited at first: the list must be readable before storing has finished. Waiting at the
    // end keeps the write within the test.
    const stored = service(ShiftSessionStorage).set([early, late]);
    expect(shifts.getNext()).toEqual([early]);
    await stored;
  });

  it('knows which of its tours and jobs are done: by this user, and not long before or after', () => {
    const early = shift(1, '08:00:00', '12:00:00');
    const [onTime, tooEarly, never] = [1, 2, 3].map((id) => new Tour({ id }));
    const done = (task: Tour, time: string) =>
      service(TaskHistoryStorage).add(Object.assign(task, { cases: [task.newCase({ timestamp: `${at(time)}Z` })] }));
    // The limit is 07:45:00, 15 minutes before the start: one second after it counts, one second
    // before does not.
    done(onTime, '07:45:01');
    done(tooEarly, '07:44:59');
    early.shift!.tours = [onTime, tooEarly, never];
    // Two of the three tours are open. The shift has no jobs, which gives undefined and not 0.
    expect(service(ShiftDAO).findAndAssignTaskCases(early)).toEqual({ tours: 2, jobs: undefined });
    expect([onTime, tooEarly, never].map(({ cases }) => cases?.length)).toEqual([1, undefined, undefined]);
  });

  it('names an application of the user only where others may apply too', () => {
    // The application bears no status, yet it is expected as pending below.
    const record = { id: 1, start: at('08:00:00'), end: at('12:00:00'), applications: [{ id: 9, user: { id: 101 } }] };
    const applications = (required_workers: number) =>
      service(ShiftCaseMapper).map({ ...record, required_workers }).applications;
    expect(applications(1)).toEqual([]);
    expect(applications(2)).toMatchObject([{ id: 9, status: 'pending' }]);
  });
});
