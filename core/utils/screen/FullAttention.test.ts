/*
 * Checks which steps a hold on the guard's attention takes and gives back, and in what order. The
 * services it calls are replaced by objects that write each call into `done` as text, such as
 * "sound loop alarm". Calls listed in `broken` throw after they are noted, so a test sees that a
 * failing step was tried and the later ones still ran. The opening of the screen lock is not
 * noted, only its closing, which comes 500 ms after the release at the earliest.
 */
import { TestBed } from '@angular/core/testing';
import { AudioService } from 'core/utils/audio/AudioService';
import { BackButtonService } from 'core/utils/BackButtonService';
import { ModalService } from 'core/utils/modal/ModalService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { BringToFrontPlugin } from 'core/utils/phone/BringToFrontPlugin';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { FullAttention } from 'core/utils/screen/FullAttention';
import { ScreenLocker } from 'core/utils/screen/ScreenLocker';

describe('the hold on the attention of a guard', () => {
  let done: string[];
  let broken: string[];
  let unlocksAfterMs: number;
  /** Writes down what is called, and fails where the test wants it. */
  const notes = (name: string, methods: string[], more: object = {}) => ({
    ...more,
    ...Object.fromEntries(
      methods.map((method) => [
        method,
        (argument?: { name?: string }) => {
          // Only an argument with a name adds to the text. Stopping every sound passes undefined
          // and gives "sound stop"; stopping one gives "sound stop alarm".
          const call = [name, method, argument?.name].filter(Boolean).join(' ');
          done.push(call);
          if (broken.includes(call)) throw new Error(`${call} is broken`);
        },
      ]),
    ),
  });

  beforeEach(() => {
    vi.useFakeTimers();
    [done, broken, unlocksAfterMs] = [[], [], 0];
    const SOUNDS = { ALARM: { name: 'alarm' }, NOTIFICATION2: { name: 'notification2' } };
    const tags: Record<string, () => void> = notes('tags', ['refuse', 'allow']);
    // The recording methods return nothing, but a hold keeps what `refuse` returns and calls it at
    // its end to allow tags again.
    const refuse = () => {
      tags['refuse']();
      return tags['allow'];
    };
    const lock = () => Promise.resolve(done.push('screen lock'));
    // Resolves with the function that locks the screen again. The delay is read at the call, so a
    // test sets it before `hold`.
    const unlock = () => new Promise((resolve) => setTimeout(() => resolve(lock), unlocksAfterMs));
    TestBed.configureTestingModule({
      providers: [
        { provide: AudioService, useValue: notes('sound', ['loop', 'stop'], { SOUNDS }) },
        { provide: BackButtonService, useValue: notes('back', ['lock', 'unlock']) },
        { provide: ModalService, useValue: notes('dialogs', ['closeAll']) },
        { provide: NFCService, useValue: { refuse } },
        { provide: BringToFrontPlugin, useValue: notes('app', ['bringToFront']) },
        { provide: VibrationService, useValue: notes('vibration', ['alarm', 'vibrate', 'cancel']) },
        { provide: ScreenLocker, useValue: { unlock } },
      ],
    });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it('does everything, whatever breaks, and gives everything back', async () => {
    // Entries must match the noted text exactly: "sound stop" has no name because
    // `motherOfGodPriority` stops whatever sounds.
    broken = ['app bringToFront', 'dialogs closeAll', 'sound stop', 'tags allow'];
    const release = TestBed.inject(FullAttention).hold({
      sound: 'ALARM',
      lockWorkFunctions: true,
      pushyVibration: true,
      motherOfGodPriority: true,
    });
    const start = ['app bringToFront', 'vibration alarm', 'dialogs closeAll', 'back lock', 'tags refuse'];
    // `splice(0)` also empties the list, so the later check sees the release alone.
    expect(done.splice(0)).toEqual([...start, 'sound loop alarm']);
    await vi.advanceTimersByTimeAsync(0);
    release();
    // Everything but the screen is given back within `release` itself; the screen lock follows
    // after 500 ms.
    await vi.advanceTimersByTimeAsync(500);
    expect(done).toEqual(['sound stop', 'vibration cancel', 'tags allow', 'back unlock', 'screen lock']);
  });

  it('gives the screen back, also when it lights up only after the end', async () => {
    unlocksAfterMs = 4000;
    const release = TestBed.inject(FullAttention).hold();
    release();
    // The relock begins at 500 ms but waits for the unlock, which answers at 4000 ms, and locks
    // right after it.
    await vi.advanceTimersByTimeAsync(5000);
    expect(done.at(-1)).toBe('screen lock');
  });

  it('the end of a warning leaves the vibration of the alarm alone, and stops only its own sound', () => {
    const attention = TestBed.inject(FullAttention);
    const endWarning = attention.hold({ sound: 'NOTIFICATION2', pushyVibration: true });
    const endAlarm = attention.hold({ sound: 'ALARM', pushyVibration: true });
    done = [];
    // The alarm started its vibration last and so owns it: the warning's end must not cancel it.
    // The clock stands still here, so no screen lock appears in the list.
    endWarning();
    expect(done.splice(0)).toEqual(['sound stop notification2']);
    endAlarm();
    expect(done).toEqual(['sound stop alarm', 'vibration cancel']);
  });
});
