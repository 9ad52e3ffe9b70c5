import { DAO } from 'core/utils/http/DAO';

/** A server that answers when the test wants it to. */
class TourBroker {
  readonly calls: { id: number; answer: (name: string) => void }[] = [];

  get(id: number, canceller: Promise<void>): Promise<string> {
    return new Promise((resolve, reject) => {
      this.calls.push({ id, answer: resolve });
      void canceller.then(() => reject(new Error('cancelled')));
    });
  }
}

class TourDAO extends DAO {
  readonly broker = new TourBroker();

  get(id: number): Promise<string> {
    return this.makeCancellable(this.broker, 'get', (name, tourId) => `${tourId}: ${name}`, id);
  }
}

describe('a call of a DAO', () => {
  it('is shared by all who ask for the same, and not by others', async () => {
    const tours = new TourDAO();
    const [first, same, other] = [tours.get(1), tours.get(1), tours.get(2)];
    expect(tours.broker.calls.map(({ id }) => id)).toEqual([1, 2]);
    expect(tours.getRunning('get')).toBe(other);

    tours.broker.calls[1].answer('north');
    tours.broker.calls[0].answer('south');
    expect(await Promise.all([first, same, other])).toEqual(['1: south', '1: south', '2: north']);
    expect(tours.getRunning('get')).toBeUndefined();
  });

  it('starts anew after it has ended or was cancelled, and cancelling ends all of its name', async () => {
    const tours = new TourDAO();
    const ended = Promise.allSettled([tours.get(1), tours.get(2)]);
    tours.cancel('get');
    const next = tours.get(1);
    expect((await ended).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    // The late end of the cancelled call leaves the new one alone.
    expect(tours.getRunning('get')).toBe(next);
    tours.broker.calls[2].answer('south');
    expect(await next).toBe('1: south');
  });
});
