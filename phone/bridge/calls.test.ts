/*
 * Checks how calls are answered, and how faults set by name change that. The helper `call` turns
 * the two callbacks of `answer` into a promise, so a test can await either outcome.
 */
import { answer, fail, ignore, mend, type Callback } from 'phone/bridge/calls';

const call = (name: string, work = () => 'done'): Promise<string> =>
  new Promise((ok, err) => answer(name, ok, err as Callback, work));

// Faults live in a map of the module, so one left over would hit later tests.
afterEach(() => mend());

describe('a call of the app', () => {
  it('is answered later, and calls in the order in which they came', async () => {
    const events: string[] = [];
    const calls = ['first', 'second'].map((name) => call(name, () => name).then((result) => events.push(result)));
    // Runs before both answers, because `answer` only queues its work.
    events.push('the app goes on');
    await Promise.all(calls);
    expect(events).toEqual(['the app goes on', 'first', 'second']);
  });

  it('fails with what the facility throws', async () => {
    const refuse = () => {
      throw 'NFC_DISABLED';
    };
    await expect(call('NfcPlugin.enabled', refuse)).rejects.toBe('NFC_DISABLED');
  });

  it('fails on command as often as told, without being carried out', async () => {
    const work = vi.fn(() => 'done');
    // The count goes from 2 to 1 to 0 and the fault is deleted, so the third call is carried out.
    fail('nativeTimer.start', 'no timer', 2);
    await expect(call('nativeTimer.start', work)).rejects.toBe('no timer');
    await expect(call('nativeTimer.start', work)).rejects.toBe('no timer');
    expect(work).not.toHaveBeenCalled();
    await expect(call('nativeTimer.start', work)).resolves.toBe('done');
  });

  it('is left unanswered on command, until that is taken back', async () => {
    const settled = vi.fn();
    // Infinity never counts down to zero, so only `mend` ends this.
    ignore('TTS.speak', Infinity);
    void call('TTS.speak').then(settled, settled);
    // Calls take their turns in one queue: once this later one is answered, the turn of the
    // ignored one has passed.
    await call('another');
    expect(settled).not.toHaveBeenCalled();
    mend('TTS.speak');
    await expect(call('TTS.speak')).resolves.toBe('done');
  });
});
