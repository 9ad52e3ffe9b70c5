/*
 * Checks that a copy on a phone that never answers fails after one waiting time. `find` takes the
 * lookup and calls neither callback, so only the fake clock can end it.
 */
import { TestBed } from '@angular/core/testing';
import { FileSystem } from 'core/utils/files/FileSystem';
import { NO_ANSWER } from 'core/utils/plugin/answerWithin';
import { pickUpPhone, putPhoneAway } from 'core/utils/testing/fakePhone';

describe('The files of a phone that does not answer', () => {
  const find = vi.fn();

  beforeEach(() => {
    vi.useFakeTimers();
    pickUpPhone('android', { resolveLocalFileSystemURL: find });
  });

  afterEach(() => {
    vi.useRealTimers();
    putPhoneAway();
  });

  it('are given up after half a minute, not after one for every folder of the path', async () => {
    const copied = TestBed.inject(FileSystem).copy('file:///cache/1.jpg', 'file:///data/user/0/app/files/queue/7.jpg');
    // Attached before the clock moves, so that the rejection finds a handler.
    const outcome = expect(copied).rejects.toBe(NO_ANSWER);
    await vi.advanceTimersByTimeAsync(30_000);
    await outcome;
    // The lookup of "queue/" stays unanswered, and none follows for the folders above it.
    expect(find).toHaveBeenCalledOnce();
  });
});
