/*
 * Plays through the question about an interrupted tour with the real UnfinishedTour and
 * PopupService, while the tour cases, the reason dialog, the navigation and the toasts are
 * replaced. The variables unfinished and screen stand for the stored mark and the current screen,
 * and the loop in ask() ends when either changes. Time is faked, so a test decides when the second
 * between two questions has passed.
 */
import { TestBed } from '@angular/core/testing';
import { UnfinishedTour } from 'core/module/start/UnfinishedTour';
import { Tour } from 'core/module/task/tour/Tour';
import { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TaskNotDoneDialog } from 'core/module/task/ui/tasks/task/abortDialog/TaskNotDoneDialog';
import { BackButtonService } from 'core/utils/BackButtonService';
import { Config } from 'core/utils/config/Config';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';

describe('A tour that was interrupted', () => {
  let tourCase: TourCase;
  let unfinished: TourCase | undefined;
  let screen: string;
  const pauseCase = vi.fn();
  const abortCase = vi.fn();
  const openReason = vi.fn();
  const go = vi.fn();

  beforeEach(() => {
    vi.useFakeTimers();
    // The mocks are shared by the tests, so earlier calls and queued results must not carry over.
    vi.resetAllMocks();
    // Both functions work on the variable above: a decision that takes the mark away is seen by
    // the loop in ask() and by the expectations alike.
    const tourCases = { getUnfinished: () => unfinished, unsetUnfinished: () => (unfinished = undefined) };
    TestBed.configureTestingModule({
      providers: [
        { provide: TourCaseDAO, useValue: { ...tourCases, pauseCase, abortCase } },
        { provide: TaskNotDoneDialog, useValue: { open: openReason } },
        { provide: StateService, useValue: { is: (name: string) => name === screen, go } },
        { provide: ToastService, useValue: { showShortToast: vi.fn(), confirm: vi.fn() } },
      ],
    });
    // The ids differ from each other, so a mix-up of case, tour and site would show in the
    // parameters of the navigation.
    tourCase = new TourCase({
      id: 7,
      timestamp: '2026-03-02T22:05:00',
      task: new Tour({ id: 301, name: 'Night <i>tour</i>' }),
      parent: { id: 11, name: 'R&D' },
    });
    [unfinished, screen] = [tourCase, State.START];
  });
  afterEach(() => vi.useRealTimers());

  // Advancing by 0 ms lets pending promises run without letting the second of delay pass. What is
  // there after settled() came at once.
  const settled = () => vi.advanceTimersByTimeAsync(0);
  const questions = () => service(PopupService).open;

  async function ask(): Promise<void> {
    // Not awaited: ask() ends only with a decision, so waiting for it while the question is open
    // would hang the test.
    void service(UnfinishedTour).ask();
    await settled();
  }

  async function answer(text: string): Promise<void> {
    // Takes the first open popup and taps the button whose text begins as given, so that a longer
    // label still matches.
    const [question] = questions();
    question.tap(
      question.buttons.find((button) => button.text.startsWith(text))!,
      new Event('click'),
    );
    await settled();
  }

  it('is named as it is, whatever its name contains', async () => {
    await ask();
    const { template } = questions()[0].settings;
    // The markup inside the name arrives escaped and is shown as text, while the bold tags around
    // it belong to the question itself.
    expect(template).toContain('<b>Night &lt;i&gt;tour&lt;/i&gt;</b>');
    expect(template).toContain('02.03.2026 - 22:05');
    expect(template).toContain('R&amp;D');
  });

  it('goes on where it was', async () => {
    await ask();
    await answer('Resume');
    // The site id 11 comes from the parent, 301 from the tour and 7 from the case itself.
    expect(go).toHaveBeenCalledExactlyOnceWith(State.ZONE_TOUR, { zoneId: 11, tourId: 301, caseId: 7 });
    expect(unfinished).toBeUndefined();
    expect(pauseCase).not.toHaveBeenCalled();
  });

  it('can still be paused when its site does not load', async () => {
    // A plain error, not NotFound: the mark stays and the question is open again without a delay,
    // so the next answer can follow directly.
    go.mockRejectedValueOnce(new Error('no connection'));
    await ask();
    await answer('Resume');
    expect(unfinished).toBe(tourCase);
    await answer('Pause');
    expect(pauseCase).toHaveBeenCalledExactlyOnceWith(tourCase);
  });

  it('is paused, and not asked about again', async () => {
    await ask();
    await answer('Pause');
    expect(pauseCase).toHaveBeenCalledExactlyOnceWith(tourCase);
    // The mark is gone after the pause, so the second ask() returns before it creates a popup.
    await ask();
    expect(questions()).toEqual([]);
  });

  it('is given up only with a reason: without one the question is back at once', async () => {
    // The first call stands for a dialog closed without a reason, the second for one that was
    // filled in.
    openReason.mockRejectedValueOnce('ABORTED').mockResolvedValueOnce({ reason: 'No time', notes: 'Rain' });
    await ask();
    await answer('Cancel');
    expect(abortCase).not.toHaveBeenCalled();
    // Only 0 ms have passed, so a question that is back already has not waited the second.
    expect(questions()).toHaveLength(1);
    await answer('Cancel');
    expect(abortCase).toHaveBeenCalledExactlyOnceWith(tourCase, 'No time', 'Rain');
    expect(unfinished).toBeUndefined();
  });

  it('waits while an alarm is open, and leaves it the back button', async () => {
    const [popups, backButton] = [service(PopupService), service(BackButtonService)];
    const locked = vi.spyOn(backButton, 'lock');
    const freed = vi.spyOn(backButton, 'unlock');
    await ask();
    void popups.create({ title: 'Alarm', isAlert: true, priority: popups.PRIORITY.HIGH });
    // Long enough for several attempts, which come a second apart as long as no choice is made.
    await vi.advanceTimersByTimeAsync(3000);
    expect(questions().map(({ settings }) => settings.title)).toEqual(['Alarm']);
    // As many unlocks as locks: the attempts that gave way to the alarm have not kept the back
    // button.
    expect(freed).toHaveBeenCalledTimes(locked.mock.calls.length);

    popups.closeAll();
    // With the alarm closed, the question returns when the current delay of at most a second has
    // run out.
    await vi.advanceTimersByTimeAsync(1000);
    expect(questions()[0].settings.title).toBe('Warning');

    // The screen is changed before the popup is closed. The loop looks at it after the delay,
    // finds that it is no longer the start screen and ends, although the mark is still there.
    screen = State.LOGIN;
    popups.closeAll();
    await vi.advanceTimersByTimeAsync(2000);
    expect(questions()).toEqual([]);
  });

  it('is given up without a question when a developer wants it', async () => {
    service(Config).stage.dev.autofill.tourAbort = true;
    await ask();
    // Called with two arguments, as no notes exist without a dialog.
    expect(abortCase).toHaveBeenCalledExactlyOnceWith(tourCase, 'TASK_NOT_DONE_OTHER_REASON');
    expect(unfinished).toBeUndefined();
    expect(questions()).toEqual([]);
  });
});
