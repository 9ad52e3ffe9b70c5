import { TestBed } from '@angular/core/testing';
import { HookService } from 'core/utils/HookService';
import { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { startFailedRequestLogger } from 'core/utils/log/FailedRequestLogger';
import { FeedbackService, startRequestedFeedback } from 'core/utils/log/FeedbackService';
import { Log } from 'core/utils/log/Log';
import { ToastService } from 'core/utils/toast/ToastService';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';
import { DEVICE_SETTINGS } from 'core/utils/tokens/DEVICE_SETTINGS';
import { FEEDBACK_REQUESTS, Feedback } from 'core/utils/tokens/FEEDBACK_REQUESTS';

describe('FeedbackService', () => {
  let feedback: FeedbackService;
  let hooks: HookService;
  const requests = { sendStack: vi.fn(), sendFeedback: vi.fn() };
  const toasts = { showShortToast: vi.fn(), showLongToast: vi.fn() };
  const zip = vi.fn();

  beforeEach(() => {
    vi.useFakeTimers();
    for (const mock of [...Object.values(requests), ...Object.values(toasts)]) mock.mockReset();
    requests.sendStack.mockResolvedValue(undefined);
    requests.sendFeedback.mockResolvedValue(undefined);
    zip.mockReset().mockResolvedValue('file:///logcat.zip');
    const log = { warn: vi.fn(), info: vi.fn(), file: { info: vi.fn(), quiet: vi.fn() } };
    TestBed.configureTestingModule({
      providers: [
        { provide: Log, useValue: { ...log, zipLog: zip, zipLogAnimated: zip } },
        { provide: ToastService, useValue: toasts },
        { provide: FEEDBACK_REQUESTS, useValue: requests },
        { provide: CURRENT_USER, useValue: { getCurrent: () => ({ id: 1 }) } },
        { provide: DEVICE_SETTINGS, useValue: { getSettings: () => ({ feedbackRequested: true }) } },
      ],
    });
    feedback = TestBed.inject(FeedbackService);
    hooks = TestBed.inject(HookService);
  });

  afterEach(() => vi.useRealTimers());

  async function send(withLog: boolean): Promise<boolean> {
    const sent = feedback.sendFeedback('It broke', withLog);
    await vi.advanceTimersByTimeAsync(300);
    return sent;
  }

  const sentReport = () => (requests.sendFeedback.mock.lastCall as [Feedback])[0].report;

  it('thanks when the feedback is on its way, and says so when it is not', async () => {
    expect(await send(true)).toBe(true);
    const report = expect.stringMatching(/\n\nIt broke$/) as string;
    const archivePath = 'file:///logcat.zip';
    expect(requests.sendFeedback).toHaveBeenCalledWith({
      message: 'It broke',
      report,
      archivePath,
      isRequested: false,
    });
    expect(toasts.showShortToast).toHaveBeenCalledExactlyOnceWith('THANKS_FOR_FEEDBACK');

    requests.sendFeedback.mockRejectedValue({ connectionFailed: true });
    expect(await send(false)).toBe(false);
    expect(sentReport()).toContain(' (ohne Logdatei)');
    expect(toasts.showShortToast).toHaveBeenCalledTimes(1);
    expect(toasts.showLongToast).toHaveBeenCalledExactlyOnceWith('NO_CONNECTION');
  });

  it('sends the message also when the log cannot be packed', async () => {
    zip.mockRejectedValue('no entries');
    await send(true);
    expect(sentReport()).toContain(' (Datei-Upload abgebrochen)');
  });

  it('sends what the portal has asked for, silently', async () => {
    startRequestedFeedback();
    hooks.execute('LOGIN_COMPLETE');
    await vi.advanceTimersByTimeAsync(300);
    expect(requests.sendFeedback).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ isRequested: true }));
    expect(toasts.showShortToast).not.toHaveBeenCalled();
  });

  it('reports errors, but not for ever', () => {
    for (let error = 0; error < 5; error++) feedback.sendStack(`Error ${error} ${'x'.repeat(9000)}`);
    expect(requests.sendStack).toHaveBeenCalledTimes(2);
    expect((requests.sendStack.mock.calls[0] as [string])[0].length).toBeLessThan(5200);
  });

  it('reports the first failure of a queued request, and when it got through after all', () => {
    startFailedRequestLogger();
    hooks.execute('LOGIN_COMPLETE');
    const request = new HTTPRequest({ url: 'https://x/api/scans', method: 'POST', options: new HTTPReqOptions({}) });
    for (const failCount of [undefined, 1, 2]) {
      request.options!.failCount = failCount;
      hooks.execute('OFFLINE_REQUEST_REJECTED', request, { data: 'Oops' });
    }
    hooks.execute('OFFLINE_REQUEST_SYNCED', {}, request);
    const reports = requests.sendStack.mock.calls.map(([text]: string[]) => text.split(' (')[0]);
    expect(reports).toEqual(['FAILED REQUEST', 'FAILED REQUEST RECOVERED']);
  });
});
