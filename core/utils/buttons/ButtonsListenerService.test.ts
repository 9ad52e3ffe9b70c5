/*
 * Puts the start-up steps for keys and display through one and the same test: the plugin ignores
 * the first subscription, and the reports must still reach the hook.
 */
import { startButtons } from 'core/utils/buttons/ButtonsListenerService';
import { HookService } from 'core/utils/HookService';
import { startDisplay } from 'core/utils/screen/ScreenStatusListenerService';
import { service } from 'core/utils/service';
import { phoneIsReady, pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('A sign of life of a lone worker', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  const key = (finished: boolean) => ({ keyCode: 24, finished });

  it.each([
    {
      sign: 'a key',
      path: 'plugins.buttons',
      start: startButtons,
      events: [key(false), key(true)],
      hook: 'BUTTON_PRESS',
    },
    {
      sign: 'the display',
      path: 'plugins.screenStatus',
      start: startDisplay,
      events: [true, false],
      hook: 'SCREEN_OFF',
    },
  ] as const)(
    'counts when $sign tells it, though the phone was silent at first',
    async ({ path, start, events, hook }) => {
      let report: ((event: unknown) => void) | undefined;
      let isSilent = true;
      const subscribe = (given: typeof report, ok: () => void) => {
        // The first call gets neither `ok` nor an error, so `report` stays unset until the
        // subscription is asked for again.
        if (isSilent) return void (isSilent = false);
        report = given;
        ok();
      };
      pickUpPhone('android', { [path]: { subscribe } });
      const heard: unknown[] = [];
      service(HookService).register(hook, (code?: number) => heard.push(code));
      start();
      phoneIsReady();
      // Leaves time for giving up on the silent call and for the next attempt.
      await vi.advanceTimersByTimeAsync(6000);
      for (const event of events) report?.(event);
      // Key down and key up each run the hook with the code 24. The display's two reports give one
      // `SCREEN_OFF`, without a code.
      expect(heard).toEqual(hook === 'BUTTON_PRESS' ? [24, 24] : [undefined]);
    },
  );
});
