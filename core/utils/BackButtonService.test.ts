/*
 * Presses the back button in different situations and compares who answered. Listeners, hook
 * handler and the replaced `StateService` write their names into one shared list, which `press`
 * empties before each press.
 */
import { TestBed } from '@angular/core/testing';
import { BackButtonService } from 'core/utils/BackButtonService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';

describe('The back button', () => {
  const done: string[] = [];
  const log = { debug: vi.fn(), warn: vi.fn(), file: { info: vi.fn() } };
  const states = {
    canGoBack: vi.fn(() => true),
    goBack: () => {
      done.push('screen above');
      // A refused way back must do no harm: `back` catches the rejection, which would otherwise go
      // unhandled in the test run.
      return Promise.reject();
    },
  };
  let button: BackButtonService;

  function press(): string[] {
    done.length = 0;
    button.back();
    // A copy, since the next press empties the shared list and would change an earlier result with
    // it.
    return [...done];
  }

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: log },
        { provide: StateService, useValue: states },
      ],
    });
    button = TestBed.inject(BackButtonService);
    // Stands for the last resort: the hook runs when no listener is set and there is no screen to
    // go back to.
    TestBed.inject(HookService).register('BACK_BUTTON', () => done.push('exit'));
  });

  it('closes the dialog on top first, then asks the screen, then goes up', () => {
    const [dialog, question] = [() => done.push('dialog'), () => done.push('question')];
    // The listeners are set in the reverse of the expected order. The question wins although the
    // dialog comes later, because popups are asked before dialogs, and the screen's listener comes
    // after both.
    button.setTemporaryListener(question, 'popup');
    button.setTemporaryListener(dialog); // opened behind the question
    button.setListener(() => done.push('screen')); // entered behind both
    expect(press()).toEqual(['question']);
    button.unSetTemporaryListener(question);
    expect(press()).toEqual(['dialog']);
    button.unSetTemporaryListener(dialog);
    expect(press()).toEqual(['screen']);
    button.unSetListener();
    expect(press()).toEqual(['screen above']);
    // For one press there is no way back, so `goBack` is skipped and the hook answers instead.
    states.canGoBack.mockReturnValueOnce(false);
    expect(press()).toEqual(['exit']);
  });

  it('does nothing while it is locked, and one unlock is enough', () => {
    button.setTemporaryListener(() => done.push('dialog'));
    button.lock();
    // The lock is a plain flag, not a counter, so the second call changes nothing and the single
    // `unlock` below is enough. The dialog's listener outlives the lock and answers the next
    // press.
    button.lock();
    expect(press()).toEqual([]);
    button.unlock();
    expect(press()).toEqual(['dialog']);
  });
});
