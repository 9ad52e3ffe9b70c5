/*
 * Checks the counter through its controller, without looking at the page: counting, the warning at
 * the limit, the settings, and what is left for the next visit. The storage is a test setup with
 * an exchangeable user, and the sounds, toasts and vibrations all end up in `happened`, in the
 * order in which they occur.
 */
import { TestBed } from '@angular/core/testing';
import { CounterController } from 'core/module/counter/CounterController';
import { AudioService } from 'core/utils/audio/AudioService';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { ModalService } from 'core/utils/modal/ModalService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { testStorage } from 'core/utils/storage/testing/storage';
import { ToastService } from 'core/utils/toast/ToastService';

registerIcons();

let happened: unknown[];
let user: { id: number };
/**
 * Stands for the settings dialog. A result stays in force until the next `mockResolvedValue`, so
 * each test sets its own before it opens the settings.
 */
const ask = vi.fn();

/** Each visit builds the screen anew. */
function visit(): CounterController {
  const counter = TestBed.createComponent(CounterController).componentInstance;
  counter.beforeEnter();
  return counter;
}

beforeEach(() => {
  localStorage.clear();
  [happened, user] = [[], { id: 101 }];
  // One list for all services, so that a test can also check the order between them.
  const note = (what: unknown) => void happened.push(what);
  const SOUNDS = { BEEP: 'beep', CLICK: 'click', DE_CLICK: 'declick' };
  TestBed.configureTestingModule({
    providers: [
      ...testStorage({ user: () => user }),
      { provide: AudioService, useValue: { SOUNDS, play: note } },
      { provide: ModalService, useValue: { ask } },
      { provide: ToastService, useValue: { showShortToast: note, showLongToast: note } },
      { provide: VibrationService, useValue: { vibrate: note } },
    ],
  });
});

it('Each user finds the people whom he has counted', () => {
  const counter = visit();
  for (const step of [1, 1, 1, -1] as const) counter.count(step);
  // Three in and one out: 3 - 1 = 2, shown with two digits. Both values come from new instances,
  // so they were stored.
  expect([visit().display, visit().present]).toEqual(['02', { count: 2, upCount: 3, downCount: 1 }]);
  user = { id: 102 };
  expect(visit().display).toBe('00');
  visit().count(-1);
  // The count may fall below zero, and is then shown without padding.
  expect(visit().display).toBe('-1');
});

it('One too many is heard, felt and read; whoever leaves is only felt', async () => {
  ask.mockResolvedValue({ count: 99, settings: { thresholdWarning: true, vibration: false } });
  const counter = visit();
  await counter.showSettings();
  // Drops whatever opening the settings has noted.
  happened = [];
  for (const step of [1, 1, -1] as const) counter.count(step);
  // From 99 the count goes to 100, 101 and back to 100, yet there is a single warning. It vibrates
  // although `vibration` is off.
  expect(happened).toEqual(['beep', 500, 'LIMIT_EXCEEDED']);
  counter.settings.vibration = counter.settings.sound = true;
  counter.count(-1);
  // The first three entries are the warning from before; the rest belongs to the step from 100 to
  // 99.
  expect(happened.slice(3)).toEqual([[70, 100, 70], 'declick']);
  expect([counter.display, counter.isOverLimit]).toEqual(['99 / 100', false]);
});

it('A new initial value starts the totals anew, and the screen stays on only while it is shown', async () => {
  ask.mockResolvedValue({ count: -4, settings: { keepAlive: true } });
  const counter = visit();
  counter.count(1);
  await counter.showSettings();
  ask.mockResolvedValue(undefined); // closed without a decision
  await counter.showSettings();
  // The person counted before is gone from the totals: -4 is taken as four who left. The dialog
  // closed without a result has changed nothing.
  expect(visit().present).toEqual({ count: -4, upCount: 0, downCount: 4 });
  counter.beforeLeave();
  // The message may come after `beforeLeave` has returned, hence the waiting.
  await vi.waitFor(() => expect(happened.at(-1)).toBe('INSOMNIA_DEACTIVATED'));
  expect(happened).toContain('INSOMNIA_ACTIVATED');
});
