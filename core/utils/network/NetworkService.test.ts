import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { NetworkService } from 'core/utils/network/NetworkService';
import { SESSION_CHECK } from 'core/utils/tokens/SESSION_CHECK';

describe('NetworkService', () => {
  let network: NetworkService;
  let hooks: HookService;
  let news: string[];
  const checkUserSession = vi.fn();
  const report = (event: string) => window.dispatchEvent(new Event(event));

  beforeEach(() => {
    vi.useFakeTimers();
    news = [];
    TestBed.configureTestingModule({ providers: [{ provide: SESSION_CHECK, useValue: { checkUserSession } }] });
    network = TestBed.inject(NetworkService);
    hooks = TestBed.inject(HookService);
    hooks.register('CONNECTION_LOST', () => news.push(`lost while ${network.online}`));
    hooks.register('CONNECTION_ESTABLISHED', () => news.push(`established while ${network.online}`));
  });

  afterEach(() => vi.useRealTimers());

  it('tells of each change once, before the flag changes; a reply of the server proves the connection', () => {
    report('online');
    report('offline');
    report('offline');
    hooks.execute('RESPONSE');
    report('online');
    expect(news).toEqual(['lost while true', 'established while false']);
    expect(network.online).toBe(true);
  });

  it('counts as connected again although a feature fails at the news', () => {
    network.online = false;
    hooks.register('CONNECTION_ESTABLISHED', () => {
      throw new Error('broken feature');
    });
    hooks.execute('RESPONSE');
    expect(network.online).toBe(true);
    hooks.execute('RESPONSE');
    expect(news).toEqual(['established while false']);
  });

  it('learns from pings without telling anyone, and stops when asked', async () => {
    network.startPinging();
    checkUserSession.mockRejectedValue({ connectionFailed: true });
    await vi.advanceTimersByTimeAsync(2500);
    expect(network.online).toBe(false);

    // A server that ends the session is there.
    checkUserSession.mockRejectedValue({ sessionExpired: true });
    await vi.advanceTimersByTimeAsync(2500);
    expect(network.online).toBe(true);
    expect(news).toEqual([]);

    network.stopPinging();
    checkUserSession.mockClear();
    await vi.advanceTimersByTimeAsync(10_000);
    expect(checkUserSession).not.toHaveBeenCalled();
  });
});
