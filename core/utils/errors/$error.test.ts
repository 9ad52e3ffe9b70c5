/*
 * Checks that the kinds of failure are distinct classes which show their name in text and stack,
 * and that addCustomError() adds a new kind but keeps an existing one.
 */
import { $error, NotFound, NotLoaded, addCustomError } from 'core/utils/errors/$error';

describe('The kinds of failure', () => {
  it('are told apart, and carry their name into the call stack', () => {
    const error = new NotFound('Model not found: abcde');
    expect(error).toBeInstanceOf(Error);
    expect(error).toBeInstanceOf($error.NotFound);
    expect(error).not.toBeInstanceOf(NotLoaded);
    expect(error.stack).toMatch(/^NotFound: Model not found: abcde\n/);
    // Without a message the name stands alone, with no colon.
    expect(String(new NotLoaded())).toBe('NotLoaded');
  });

  it('can be added to, never replaced', () => {
    addCustomError('NotFound');
    expect($error.NotFound).toBe(NotFound);
    addCustomError('TagBroken');
    expect(new $error['TagBroken']('wet').toString()).toBe('TagBroken: wet');
  });
});
