import { Model } from 'core/utils/model/Model';
import { Observer } from 'core/utils/model/Observer';

const TYPE = 99;

abstract class Place extends Model {
  name = 'nowhere';
  timestamp?: string;
}

class Room extends Place {
  id?: number;
  windows = ['north'];
  settings: { light: boolean; doors?: { open: number | null; locked: number } } = {
    light: true,
    doors: { open: 1, locked: 2 },
  };
  knock = () => 'come in';

  constructor(parameters?: unknown, serialized?: boolean) {
    super(TYPE);
    this.construct(parameters, serialized);
  }

  protected override setup(parameters?: unknown): void {
    steps.push(['setup', parameters]);
  }

  protected override onReload(): void {
    steps.push(['onReload']);
  }
}

let steps: unknown[][];

describe('A data class', () => {
  beforeEach(() => {
    steps = [];
    vi.useFakeTimers({ now: new Date('2026-03-01T10:00:00.123Z') });
  });
  afterEach(() => vi.useRealTimers());

  it('has its defaults, an identity and the time of its construction', () => {
    const room = new Room();
    expect(room).toMatchObject({ name: 'nowhere', timestamp: '2026-03-01T10:00:00.123Z', windows: ['north'] });
    expect(room.$s).toEqual({ h: expect.stringMatching(/^[0-9A-Za-z]{5}$/) as string, n: TYPE });
    expect(steps).toEqual([['setup', undefined]]);
  });

  it('takes only declared fields, lists as they are, and null in place of a default', () => {
    const windows = ['south', 'west'];
    const room = new Room({ id: 7, name: null, windows, price: 12, knock: () => 'go away' });
    expect(room).toMatchObject({ id: 7, name: null });
    expect(room.windows).toBe(windows);
    expect(room).not.toHaveProperty('price');
    expect(room.knock()).toBe('come in');
  });

  it('completes a given record in place, at every depth, and keeps it', () => {
    const settings = { doors: { open: null } };
    const room = new Room({ settings });
    expect(room.settings).toBe(settings);
    expect(settings).toEqual({ light: true, doors: { open: null, locked: 2 } });
  });

  it.each([[['list']], ['text'], [5]])('copies nothing from %j, which its set-up still receives', (parameters) => {
    expect(new Room(parameters)).toMatchObject({ name: 'nowhere', windows: ['north'] });
    expect(steps).toEqual([['setup', parameters]]);
  });

  it('comes back from its stored record with the same identity, and reloads instead of being set up', () => {
    const stored = JSON.parse(JSON.stringify(new Room({ id: 7 }))) as Room;
    steps = [];
    const room = new Room(stored, true);
    expect(room).toMatchObject({ id: 7, $s: stored.$s });
    expect(steps).toEqual([['onReload']]);
  });

  it('gets the type of its class when it was made from a link that holds only a hash', () => {
    expect(new Room({ $s: { h: 'abcde' } }).$s).toEqual({ h: 'abcde', n: TYPE });
  });

  it('ignores what a hostile record says about its prototype', () => {
    const room = new Room(JSON.parse('{"__proto__": {"evil": true}, "constructor": 1, "setup": 2}'));
    expect(room).toBeInstanceOf(Room);
    expect('evil' in room).toBe(false);
  });

  it('never repeats a hash within a run', () => {
    const hashes = new Set(Array.from({ length: 50_000 }, () => new Observer().$s.h));
    expect(hashes.size).toBe(50_000);
  });

  it('takes a function for a field that is declared without a value', () => {
    const notify = () => undefined;
    expect(new Observer({ notify }).notify).toBe(notify);
  });
});
