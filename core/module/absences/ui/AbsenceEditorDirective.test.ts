/*
 * Drives the form of an absence through its class, with a fake DAO whose simulation stays open
 * until a test answers it. Each question leaves its resolver in answers and its origin in askedBy,
 * so a test can answer late, out of turn or not at all. The tests choose a type or change times,
 * answer, and then compare the days left, the error and canSave. The fakes are shared by all tests
 * and set back before each of them, except askedBy.
 */
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { Absence } from 'core/module/absences/Absence';
import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import type { AbsenceSimulation } from 'core/module/absences/AbsenceRecord';
import { AbsenceType } from 'core/module/absences/AbsenceType';
import { AbsenceEditorDirective } from 'core/module/absences/ui/AbsenceEditorDirective';
import { VacationContingent } from 'core/module/absences/VacationContingent';
import { PictureSessionStorage } from 'core/utils/camera/PictureSessionStorage';
import { UserCanceledException } from 'core/utils/errors/$error';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { ToastService } from 'core/utils/toast/ToastService';
import { useLanguage } from 'core/utils/translation/translate';

const LEAVE = new AbsenceType({ id: 1, name: 'Leave', category: 'VACATION' });
const ILLNESS = new AbsenceType({ id: 2, name: 'Illness', category: 'ILLNESS' });
const TOO_LONG = 'There is not enough holiday contingent available for the period';

describe('The form of an absence', () => {
  // One resolver for each question, in the order of asking. Calling it with a number of days is
  // the server's answer.
  const answers: ((days: number) => void)[] = [];
  let fail: () => void;
  const askedBy: string[] = [];
  const simulate = (_absence: Absence, isAutomated: boolean, canceller: Promise<void>) =>
    new Promise<AbsenceSimulation>((resolve, reject) => {
      askedBy.push(isAutomated ? 'the phone' : 'the user');
      // Overwritten by each question, so it fails the newest one.
      fail = reject;
      answers.push((durationDays) => resolve({ durationDays, holidays: [] }));
      // A cancelled question ends as a rejection. If it has been answered before, this has no
      // effect, as a promise settles once.
      void canceller.then(reject);
    });
  // The same object for all tests: they set daysLeft on it before the form reads it through
  // list().
  const summary = new VacationContingent();
  const dao = { list: () => ({ summary }), simulate, submit: vi.fn(), edit: vi.fn() };
  const toast = vi.fn();
  let screen: ComponentFixture<AbsenceEditorDirective>;
  let form: AbsenceEditorDirective;

  const open = (entry?: Absence) => {
    screen = TestBed.createComponent(AbsenceEditorDirective);
    form = screen.componentInstance;
    form.entry = entry;
    // Called by hand, so that the absence is there as soon as open returns.
    form.ngOnInit();
  };
  const choose = (type: AbsenceType) => form.onTypeSelect(new SelectEntry({ ref: type }));
  /** To the newest question. */
  const answer = async (days: number) => {
    // The number of questions is kept to prove that the answer has led to no further one.
    const asked = answers.length;
    answers.at(-1)!(days);
    await vi.waitFor(() => expect([form.diff, answers.length]).toEqual([days, asked]));
  };

  beforeEach(() => {
    // Emptied in place, because simulate holds on to this very array.
    answers.length = 0;
    vi.resetAllMocks();
    useLanguage('en_us');
    summary.daysLeft = 2;
    TestBed.configureTestingModule({
      providers: [
        { provide: AbsenceDAO, useValue: dao },
        { provide: PictureSessionStorage, useValue: { get: () => undefined } },
        { provide: ToastService, useValue: { showLongToast: toast } },
        { provide: AsyncActionLocker, useValue: { load: (action: (canceller: unknown) => unknown) => action(null) } },
      ],
    });
  });

  it('refuses more leave than is left, but no illness', async () => {
    open();
    // Without a type there is nothing to ask the server, and nothing to save.
    expect([answers.length, form.canSave]).toEqual([0, false]);
    choose(LEAVE);
    // 2 days are left and 3 are needed, which makes -1.
    await answer(3);
    expect([form.daysLeft, form.error?.text, form.canSave]).toEqual([-1, TOO_LONG, false]);
    choose(ILLNESS);
    expect(form.canSave).toBe(false); // nobody knows yet what it costs
    await vi.waitFor(() => expect(answers).toHaveLength(2));
    // The same -1 as before, but the days left do not limit an illness.
    await answer(3);
    expect([form.error, form.canSave]).toEqual([undefined, true]);
  });

  it('asks again by itself after a failure, which is no sign that anybody is there', async () => {
    open();
    // beforeEach does not empty this list, so the questions of the test before would still be in
    // it.
    askedBy.length = 0;
    choose(ILLNESS);
    fail();
    await vi.waitFor(() => expect(askedBy).toEqual(['the user', 'the phone']), 4000);
    // A change by the user begins a new run, whose first question counts as his again.
    form.resetTime();
    await vi.waitFor(() => expect(askedBy.at(-1)).toBe('the user'), 4000);
  });

  // The old absence took 5 days, the new one takes 4 and none are left. Approved leave gives its
  // days back: 0 + 5 - 4 = 1. Rejected leave and an illness took none: 0 + 0 - 4 = -4.
  it.each([
    ['leave', LEAVE, 'approved', 1],
    ['rejected leave', LEAVE, 'rejected', -4],
    ['an illness', ILLNESS, 'approved', -4],
  ] as const)(
    'gives the days of %s back before it counts anew, and changes only a copy',
    async (_, type, status, left) => {
      summary.daysLeft = 0;
      const day = { date: '2027-03-01', time: '00:00' };
      const entry = new Absence({ type, status, start: day, end: { ...day }, wholeDay: true, duration: { days: 5 } });
      open(entry);
      // The new type is leave in every row, so the difference comes from the old absence alone.
      choose(LEAVE);
      await vi.waitFor(() => expect(answers).toHaveLength(2));
      await answer(4);
      expect(form.daysLeft).toBe(left);
      form.absence.start.date = '2027-03-02';
      form.verifyDates();
      expect([form.absence.end.date, entry.start.date, entry.end.date]).toEqual([
        '2027-03-02',
        '2027-03-01',
        '2027-03-01',
      ]);
    },
  );

  it('takes only the answer to the newest question, and none after an end before the start', async () => {
    open();
    choose(ILLNESS);
    const [early] = answers;
    form.resetTime();
    // This comes in the same turn as the reset, before the canceller's callback can run. The old
    // question is therefore really answered with 9, and the form has to ignore it.
    early(9);
    await vi.waitFor(() => expect(answers).toHaveLength(2));
    expect(form.diff).toBeUndefined();
    form.absence.wholeDay = false;
    // Both moments lie on the same day and the start is at 11:00, so this end comes before it.
    form.absence.end.time = '10:00';
    form.verifyDates();
    answers[1](9);
    await screen.whenStable();
    expect([form.diff, form.error?.text]).toEqual([undefined, 'End date cannot be before start date']);
    form.resetTime();
    expect([form.absence.end.time, form.error]).toEqual(['19:00', undefined]);
  });

  const other = { start: '2027-03-01T00:00:00', stop: '2027-03-03T00:00:00' };
  const inTheWay = { error: { additional: { absences: [other] } } };
  const OVERLAP = 'There is already one absence in the selected period';
  // Each row has the failure, the text expected in the form and whether the user may save again.
  // No text means that a toast tells of it instead.
  it.each([
    [{ stack: 'ABSENCE_OVERLAP', data: inTheWay }, `${OVERLAP}: 01.03.2027 - 03.03.2027`, false],
    [{ stack: 'ABSENCE_OVERLAP' }, OVERLAP, false],
    [{ stack: 'NOT_ALLOWED' }, TOO_LONG, false],
    [{ connectionFailed: true }, undefined, true],
    [new UserCanceledException(), 'Unexpected Error', true],
  ])('stays open after the failure %o and tells of it', async (failure, text, canSave) => {
    open();
    choose(ILLNESS);
    await answer(1);
    const submitted = vi.fn();
    form.submitted.subscribe(submitted);
    // Just the first call fails; the second save below meets the plain mock and succeeds.
    dao.submit.mockRejectedValueOnce(failure);
    await form.save();
    expect([form.error?.text, form.canSave, submitted.mock.calls.length]).toEqual([text, canSave, 0]);
    expect(toast.mock.calls).toEqual(text ? [] : [['NETWORK_CONNECTION_REQUIRED']]);
    // save does not look at canSave itself, so this works in the rows where the button would be
    // locked too.
    await form.save();
    expect(submitted).toHaveBeenCalledOnce();
  });
});
