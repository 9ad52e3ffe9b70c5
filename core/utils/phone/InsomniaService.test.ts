/*
 * Runs the screen service against a fake Android phone whose facility flips `isAwake`. Two flags
 * make that phone refuse or fall silent. The tests compare what the phone really does with what
 * the service claims in `active`, both after direct calls and after the pause hook.
 */
import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { InsomniaService } from 'core/utils/phone/InsomniaService';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('A screen that is kept on', () => {
  let isAwake: boolean;
  let isRefusing: boolean;
  /** The phone answers nothing, and lets no screen go dark. */
  let isSilent: boolean;

  function start(): InsomniaService {
    [isAwake, isRefusing, isSilent] = [false, false, false];
    const setter = (to: boolean) => (ok: () => void, err: () => void) => {
      if (isRefusing) return err();
      // On a silent phone a request to stay awake still takes effect, although the caller's
      // promise fails later.
      if (to || !isSilent) isAwake = to;
      if (!isSilent) ok();
    };
    pickUpPhone('android', { 'plugins.insomnia': { keepAwake: setter(true), allowSleepAgain: setter(false) } });
    const insomnia = TestBed.inject(InsomniaService);
    phoneIsReady();
    return insomnia;
  }

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it.each([
    [true, false],
    [false, true],
    [undefined, true],
  ])('with release in the background %s stays on there: %s', async (release, staysOn) => {
    const insomnia = start();
    await insomnia.keepAwake(release);
    expect(isAwake).toBe(true);
    TestBed.inject(HookService).execute('APP_PAUSED');
    // The hook starts the release without handing back its promise; one timer turn lets it finish.
    await new Promise((resolve) => setTimeout(resolve));
    expect([isAwake, insomnia.active]).toEqual([staysOn, staysOn]);
  });

  it('goes dark in the pocket, also when the phone is silent for a while', async () => {
    vi.useFakeTimers();
    const insomnia = start();
    isSilent = true;
    insomnia.keepAwake(true).catch(() => undefined);
    // Six seconds exceed the usual limit of 5 s, so `keepAwake` fails with `NO_ANSWER`. `active`
    // stays true all the same, or the pause hook would skip the release.
    await vi.advanceTimersByTimeAsync(6000);
    TestBed.inject(HookService).execute('APP_PAUSED');
    await vi.advanceTimersByTimeAsync(6000);
    expect(isAwake).toBe(true);
    // Nobody calls the service again: the release begun at the pause is still being repeated.
    isSilent = false;
    await vi.advanceTimersByTimeAsync(6000);
    expect([isAwake, insomnia.active]).toEqual([false, false]);
  });

  it('counts as kept on only when the phone agrees', async () => {
    const insomnia = start();
    isRefusing = true;
    // A refusal is not `NO_ANSWER`, so `active` goes back to its earlier value, here false.
    await expect(insomnia.keepAwake()).rejects.toBeUndefined();
    expect(insomnia.active).toBe(false);
  });
});
