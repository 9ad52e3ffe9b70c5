/*
 * Runs the `ModalService` with a layout that contains the `ModalHost`, and checks which panels are
 * visible and what the promises yield. Fake timers replace the waits for the slides, so a test can
 * act in the middle of an opening. The small components stand for a normal dialog, one that throws
 * and one that closes itself while it is built.
 */
import { Component, inject } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { BackButtonService } from 'core/utils/BackButtonService';
import { HookService } from 'core/utils/HookService';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHost } from 'core/utils/modal/ModalHost';
import { ModalOptions } from 'core/utils/modal/ModalOptions';
import { ModalService } from 'core/utils/modal/ModalService';

@Component({ selector: 'test-dialog', template: '{{ modal.p }}' })
class TestDialog {
  readonly modal = inject(ModalHandle);
}

@Component({ selector: 'broken-dialog', template: '' })
class BrokenDialog {
  constructor() {
    throw new Error('broken');
  }
}

@Component({ selector: 'needless-dialog', template: 'nothing to ask' })
class NeedlessDialog {
  constructor() {
    inject(ModalHandle).close(true);
  }
}

@Component({ selector: 'test-layout', imports: [ModalHost], template: '<div><modal-host /></div>' })
class TestLayout {}

describe('ModalService', () => {
  let modals: ModalService;
  let backButton: BackButtonService;
  let hooks: HookService;
  let page: ComponentFixture<TestLayout>;

  beforeEach(() => {
    vi.useFakeTimers();
    // The layout comes before any dialog, since the constructor of `ModalHost` sets the `place`
    // that `create` needs.
    page = TestBed.createComponent(TestLayout);
    modals = TestBed.inject(ModalService);
    backButton = TestBed.inject(BackButtonService);
    hooks = TestBed.inject(HookService);
  });

  afterEach(() => vi.useRealTimers());

  // The name is also the parameter that `TestDialog` prints, so `seen` can return names.
  const open = (name: string, more: Partial<ModalOptions> = {}) =>
    modals.create({ component: TestDialog, name, scopeParams: name, ...more });

  async function openFully(name: string, more?: Partial<ModalOptions>): Promise<ModalHandle | undefined> {
    const opening = open(name, more);
    // Enough for both waits in `create`: 300 ms for the covered dialog and 300 ms for the slide
    // make 600.
    await vi.advanceTimersByTimeAsync(1000);
    return opening;
  }

  /** The dialogs that are seen. */
  function seen(): string[] {
    // Writes the `hidden` state into the page first; without it the filter would read the state
    // before the last change.
    page.detectChanges();
    const panels = [...(page.nativeElement as HTMLElement).querySelectorAll<HTMLElement>('modal-panel')];
    return panels.filter((panel) => !panel.hidden).map((panel) => panel.textContent.trim());
  }

  it('shows nothing of a dialog that closes itself while it is built', async () => {
    const onClose = vi.fn();
    await openFully('A', { component: NeedlessDialog, fnOnClose: onClose });
    expect(onClose).toHaveBeenCalledExactlyOnceWith(true);
    expect(seen()).toEqual([]);
  });

  it('brings back, one by one, the dialogs that were covered, and their hold on the back button', async () => {
    for (const name of ['A', 'B', 'C']) await openFully(name);
    expect(seen()).toEqual(['C']);
    backButton.back();
    expect(seen()).toEqual(['B']);
    // Closes A while B covers it. When B goes, A must not come back, so nothing is seen.
    modals.close({ name: 'A' });
    backButton.back();
    expect(seen()).toEqual([]);
    expect(modals.isOpen()).toBe(false);
  });

  it('takes back, at the back button, the dialog that is still on its way and not the one below', async () => {
    await openFully('A');
    const late = open('B');
    // 100 ms lie within the first wait of 300: B already holds the back button but has no panel
    // yet.
    await vi.advanceTimersByTimeAsync(100);
    backButton.back();
    await vi.advanceTimersByTimeAsync(1000);
    expect(await late).toBeUndefined();
    expect(seen()).toEqual(['A']);
  });

  it('closes for good a dialog that was covered, shown again and tapped away', async () => {
    await openFully('A');
    const cover = await openFully('B');
    cover!.close();
    expect(seen()).toEqual(['A']);
    (page.nativeElement as HTMLElement).querySelector<HTMLElement>('.backdrop')!.click();
    expect(modals.isOpen()).toBe(false);
  });

  it('gives back the covered dialog when the new one breaks, and never shows one that was closed while opening', async () => {
    await openFully('A');
    const broken = open('B', { component: BrokenDialog });
    // The expectation is attached before the clock moves, or the promise would reject with nobody
    // handling it.
    const failure = expect(broken).rejects.toThrow('broken');
    await vi.advanceTimersByTimeAsync(1000);
    await failure;
    expect(seen()).toEqual(['A']);

    const late = open('C');
    // C still waits for A to make room, so `create` finds it closing and never builds it.
    modals.close({ name: 'C' });
    await vi.advanceTimersByTimeAsync(1000);
    expect(await late).toBeUndefined();
    expect(seen()).toEqual(['A']);
  });

  it('hands over the result and opens a name only once', async () => {
    const closed = vi.fn();
    const first = await openFully('A', { fnOnClose: closed });
    // `create` first closes the open dialog of the same name, which calls `fnOnClose` once and
    // resolves the first result with nothing.
    const second = await openFully('A');
    expect(closed).toHaveBeenCalledTimes(1);
    expect(await first!.result).toBeUndefined();
    second!.close(7);
    expect(await second!.result).toBe(7);
  });

  it('closes for a scanned tag all but those that wait for one, and everything when the app is reset', async () => {
    await openFully('waits', { preventCloseOnScan: true });
    await openFully('A');
    // A closes and uncovers the dialog that waits; the reset ignores `preventCloseOnScan` and
    // closes that one as well.
    hooks.execute('NFC_SCAN', '04A2');
    expect(seen()).toEqual(['waits']);
    hooks.execute('RESET_APP');
    expect(modals.isOpen()).toBe(false);
  });
});
