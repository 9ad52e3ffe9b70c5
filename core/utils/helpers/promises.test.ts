/*
 * Checks how lists of undo functions are run and emptied, both at once and with waiting in
 * between.
 */
import * as _ from 'core/utils/_';

describe('Lists of registrations to end', () => {
  it('are run in order and emptied', () => {
    const order: number[] = [];
    const list = [() => order.push(1), undefined, () => order.push(2)];
    const end = _.hooks(list);
    end();
    // The second call finds the list empty, so nothing runs twice.
    end();
    expect(order).toEqual([1, 2]);
    expect(list).toEqual([]);
  });

  it('are run one after the other when they take time, each with the result before it', async () => {
    const second = vi.fn((before?: string) => `${before}, done`);
    let finish: (value: string) => void = _.emptyFn;
    const list = [() => new Promise<string>((resolve) => (finish = resolve)), second];
    const ended = _.awaitDeregister(list);
    // The list is emptied before the first await, while the first function is still pending.
    expect(list).toEqual([]);
    // Gives the loop a turn in which it could wrongly go on.
    await Promise.resolve();
    expect(second).not.toHaveBeenCalled();
    finish('first');
    await expect(ended).resolves.toBe('first, done');
  });

  it('stop at a failure when they take time', async () => {
    const never = vi.fn();
    await expect(_.awaitDeregister([() => Promise.reject('broken'), never])).rejects.toBe('broken');
    expect(never).not.toHaveBeenCalled();
  });
});
