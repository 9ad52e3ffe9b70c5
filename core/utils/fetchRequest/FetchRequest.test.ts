/*
 * Runs FetchRequest inside a small list whose requests end when the test says so. Each test sets
 * the inputs first, then settle() renders, moves the fake clock and returns the visible text.
 * Calls to the list's functions and to the replaced toast service show the rest.
 */
import { Component } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FetchRequest } from 'core/utils/fetchRequest/FetchRequest';
import { ToastService } from 'core/utils/toast/ToastService';

@Component({
  imports: [FetchRequest],
  template: `<fetch-request [fnFetch]="fetch" [fnAbort]="abort" [fnCheck]="check" [fetchOnLoad]="fetchOnLoad" />`,
})
class List {
  end!: { resolve: () => void; reject: () => void };
  /**
   * Each call replaces end, so a test settles the latest request. It has to stand before fetch,
   * whose initial value reads it.
   */
  readonly request = () => new Promise<void>((resolve, reject) => (this.end = { resolve, reject }));
  fetch = vi.fn<(isReload?: true) => unknown>(this.request);
  abort? = vi.fn();
  check?: () => unknown;
  fetchOnLoad = false;
}

describe('The control at the end of a list', () => {
  let screen: ComponentFixture<List>;
  let list: List;
  const toast = vi.fn();

  beforeEach(() => {
    vi.useFakeTimers();
    toast.mockClear();
    TestBed.overrideProvider(ToastService, { useValue: { showShortToast: toast } });
    screen = TestBed.createComponent(List);
    list = screen.componentInstance;
  });

  afterEach(() => vi.useRealTimers());

  async function settle(ms = 0): Promise<string> {
    // The first call runs ngOnInit, which reads fetchOnLoad and fnCheck; setting them later starts
    // nothing.
    screen.detectChanges();
    await vi.advanceTimersByTimeAsync(ms);
    screen.detectChanges();
    return (screen.nativeElement as HTMLElement).textContent.trim();
  }

  async function tap(): Promise<string> {
    (screen.nativeElement as HTMLElement).querySelector('ion-button')!.click();
    return settle();
  }

  it('fetches when the screen opens, without a word about it', async () => {
    list.fetchOnLoad = true;
    // Undefined is no promise, so this check does not displace the fetch that is being followed.
    list.check = () => undefined;
    expect(await settle(50)).toBe('Abort');
    list.end.resolve();
    expect(await settle()).toBe('Update');
    // Called without true, the fetch is no reload, and its success raises no toast.
    expect(list.fetch.mock.calls).toEqual([[]]);
    expect(toast).not.toHaveBeenCalled();
  });

  it('loads again on a tap, aborts on the next, and tells how it ended', async () => {
    await settle();
    expect(await tap()).toBe('Abort');
    expect(list.fetch).toHaveBeenCalledWith(true);
    // Aborting does not end the request by itself: "Abort" stays until the promise settles.
    expect(await tap()).toBe('Abort');
    expect(list.abort).toHaveBeenCalledTimes(1);
    expect(list.fetch).toHaveBeenCalledTimes(1);
    list.end.reject();
    expect(await settle()).toBe('Update');
    await tap();
    list.end.resolve();
    await settle();
    expect(toast.mock.calls).toEqual([['NO_CONNECTION'], ['UPDATED']]);
  });

  it('shows a fetch that others have started', async () => {
    // The promise from the check is followed like one of its own, so the tap would abort it.
    list.check = list.request;
    expect(await settle(50)).toBe('Abort');
  });

  it('shows nothing where a fetch cannot be aborted, and fetches all the same', async () => {
    list.abort = undefined;
    list.fetchOnLoad = true;
    expect(await settle(50)).toBe('');
    expect(list.fetch).toHaveBeenCalledTimes(1);
  });
});
