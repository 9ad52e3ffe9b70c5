import { TestBed } from '@angular/core/testing';
import { FileSystem } from 'core/utils/files/FileSystem';
import { NetworkService } from 'core/utils/network/NetworkService';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';
import { UpdateDownloads } from 'core/utils/update/UpdateDownloads';

describe('A file of the update server', () => {
  const started = vi.fn();
  const aborted = vi.fn();

  class SilentTransfer {
    static latest: SilentTransfer;
    onprogress?: (report: object) => void;
    readonly abort = aborted;

    download(url: string, _target: string, _ok: unknown, _err: unknown, _: boolean, options: object) {
      started(url, options);
      SilentTransfer.latest = this;
    }
  }

  beforeEach(() => {
    vi.useFakeTimers();
    pickUpPhone('android', { FileTransfer: SilentTransfer });
    TestBed.configureTestingModule({
      providers: [
        { provide: FileSystem, useValue: { createNestedDirectory: () => Promise.resolve() } },
        { provide: NetworkService, useValue: { online: true } },
      ],
    });
  });

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it('is asked for with credentials that no log sees, and given up when the connection is silent', async () => {
    const outcome = vi.fn();
    TestBed.inject(UpdateDownloads)
      .download('https://phones:s%40fe@updates.example/set/map pin.svg.zip', 'file:///x')
      .catch(outcome);
    await vi.advanceTimersByTimeAsync(59_000);
    expect(started).toHaveBeenCalledExactlyOnceWith('https://updates.example/set/map%20pin.svg.zip', {
      headers: { Authorization: `Basic ${btoa('phones:s@fe')}` },
    });
    SilentTransfer.latest.onprogress!({ loaded: 1 });
    await vi.advanceTimersByTimeAsync(59_000);
    expect(outcome).not.toHaveBeenCalled();
    await vi.advanceTimersByTimeAsync(2000);
    expect(outcome).toHaveBeenCalledWith(NO_ANSWER);
    expect(aborted).toHaveBeenCalledOnce();
  });
});
