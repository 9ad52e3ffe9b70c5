import { answerWithin, NO_ANSWER } from 'core/utils/plugin/answerWithin';

describe('answerWithin', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  const outcomeOf = (promise: Promise<unknown>) => {
    const outcome = { is: 'pending' };
    promise.then(
      (answer) => (outcome.is = String(answer)),
      (reason: unknown) => (outcome.is = String(reason)),
    );
    return outcome;
  };

  it('fails when the phone is silent', async () => {
    const outcome = outcomeOf(answerWithin(5000, () => undefined));
    await vi.advanceTimersByTimeAsync(4999);
    expect(outcome.is).toBe('pending');
    await vi.advanceTimersByTimeAsync(1);
    expect(outcome.is).toBe(NO_ANSWER);
  });

  it('takes the answer that waited for a page that slept over the limit', async () => {
    let answer = (_: string) => undefined as void;
    const answered = outcomeOf(answerWithin<string>(5000, (success) => (answer = success)));
    const silent = outcomeOf(answerWithin(5000, () => undefined));
    const awake = performance.now.bind(performance);
    vi.spyOn(performance, 'now').mockImplementation(() => awake() + 600_000);
    await vi.advanceTimersByTimeAsync(5000);
    expect([answered.is, silent.is]).toEqual(['pending', 'pending']);
    answer('here');
    await vi.advanceTimersByTimeAsync(10_000);
    expect([answered.is, silent.is]).toEqual(['here', NO_ANSWER]);
  });

  it('waits for a page that has slept only once, for the timers of some come late every time', async () => {
    const silent = outcomeOf(answerWithin(5000, () => undefined));
    const awake = performance.now.bind(performance);
    let lateMs = 0;
    vi.spyOn(performance, 'now').mockImplementation(() => awake() + (lateMs += 5000));
    await vi.advanceTimersByTimeAsync(10_000);
    expect(silent.is).toBe(NO_ANSWER);
  });
});
