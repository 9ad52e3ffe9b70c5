/*
 * Checks the two promises a DAO makes: equal calls share one request, and of overlapping loads the
 * one begun last is stored. The fake broker keeps the resolver of each call, so a test decides
 * when and in which order answers arrive. The login is changed through a hook, as CurrentLogin
 * listens for it.
 */
import { TestBed } from '@angular/core/testing';
import { NoUserSession } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import { testStorage } from 'core/utils/storage/testing/storage';

/** A server that answers when the test wants it to. */
class TourBroker {
  readonly calls: { id: number; answer: (name: string) => void }[] = [];

  get(id: number, canceller: Promise<void>): Promise<string> {
    return new Promise((resolve, reject) => {
      this.calls.push({ id, answer: resolve });
      // The canceller also resolves after a normal end, where this reject has no effect on the
      // settled promise.
      void canceller.then(() => reject(new Error('cancelled')));
    });
  }
}

class TourDAO extends DAO {
  readonly broker = new TourBroker();

  stored?: string;

  get(id: number): Promise<string> {
    // `process` gets the arguments of the call behind the result, which is how the id reaches the
    // text.
    return this.makeCancellable(this.broker, 'get', (name, tourId) => `${tourId}: ${name}`, id);
  }

  async load(answer: Promise<string>): Promise<string | undefined> {
    await this.loadLatest(
      'tours',
      () => answer,
      (name) => (this.stored = name),
    );
    return this.stored;
  }
}

describe('a call of a DAO', () => {
  it('is shared by all who ask for the same, and not by others', async () => {
    const tours = new TourDAO();
    const [first, same, other] = [tours.get(1), tours.get(1), tours.get(2)];
    // Two calls for three requests: the second joined the first. The broker is called
    // synchronously, so nothing has to be awaited here.
    expect(tours.broker.calls.map(({ id }) => id)).toEqual([1, 2]);
    expect(tours.getRunning('get')).toBe(other);

    // Answered in reverse order, to show that each answer reaches its own callers.
    tours.broker.calls[1].answer('north');
    tours.broker.calls[0].answer('south');
    expect(await Promise.all([first, same, other])).toEqual(['1: south', '1: south', '2: north']);
    expect(tours.getRunning('get')).toBeUndefined();
  });

  it('starts anew after it has ended or was cancelled, and cancelling ends all of its name', async () => {
    const tours = new TourDAO();
    // Handlers are attached before the cancelling, so the rejections do not go unhandled.
    const ended = Promise.allSettled([tours.get(1), tours.get(2)]);
    tours.cancel('get');
    // Cancelling removes the calls at once, so this one cannot join the old call with the same id
    // and becomes the third, at index 2.
    const next = tours.get(1);
    expect((await ended).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    // The late end of the cancelled call leaves the new one alone.
    expect(tours.getRunning('get')).toBe(next);
    tours.broker.calls[2].answer('south');
    expect(await next).toBe('1: south');
  });
});

describe('of overlapping loads', () => {
  const answers = () => {
    const resolvers: ((name: string) => void)[] = [];
    const next = () => new Promise<string>((resolve) => resolvers.push(resolve));
    return { resolvers, next };
  };

  beforeEach(() => TestBed.configureTestingModule({ providers: testStorage() }));

  it('the one begun last stays, in whatever order they end; one that fails changes nothing', async () => {
    const tours = new TourDAO();
    const { resolvers, next } = answers();
    // The loads get the numbers 1, 2 and 3. The third fails before it is noted as stored, so the
    // second can still be stored.
    const loads = [tours.load(next()), tours.load(next()), tours.load(Promise.reject(new Error('no connection')))];
    await expect(loads[2]).rejects.toThrow('no connection');
    resolvers[1]('new');
    expect(await loads[1]).toBe('new');
    // Load 1 now finds 2 noted as stored and drops its answer without an error.
    resolvers[0]('old');
    expect(await loads[0]).toBe('new');
  });

  it('none outlives the login in which it began, and nobody else joins it', async () => {
    const tours = new TourDAO();
    const { resolvers, next } = answers();
    const late = tours.load(next());
    void tours.get(1);
    // Raises the login number. CurrentLogin must exist by then to hear the hook, and the load
    // above has created it at the latest.
    TestBed.inject(HookService).execute('RESET_APP');
    // The same id as before, but the running call belongs to the earlier login, so a second
    // request goes out.
    void tours.get(1);
    expect(tours.broker.calls).toHaveLength(2);
    resolvers[0]('of somebody else');
    // The login is compared after the answer arrives and before it is stored, so the load fails
    // and `stored` stays unset.
    await expect(late).rejects.toBeInstanceOf(NoUserSession);
    expect(tours.stored).toBeUndefined();
  });
});
