import { ComponentFixture, TestBed } from '@angular/core/testing';
import { BackButtonService } from 'core/utils/BackButtonService';
import { HookService } from 'core/utils/HookService';
import { Popup } from 'core/utils/popup/Popup';
import { PopupHost } from 'core/utils/popup/PopupHost';
import { PopupService } from 'core/utils/popup/PopupService';
import { PopupSettings } from 'core/utils/popup/PopupSettings';

describe('PopupService', () => {
  let popups: PopupService;
  let backButton: BackButtonService;

  beforeEach(() => {
    popups = TestBed.inject(PopupService);
    backButton = TestBed.inject(BackButtonService);
  });

  const viewOf = (page: ComponentFixture<PopupHost>) => page.nativeElement as HTMLElement;
  const titles = () => popups.open.map(({ settings }) => settings.title);
  const ask = (title: string, priority: number, more: PopupSettings = {}) =>
    popups.create({ title, isConfirm: true, priority, ...more });

  it('lets the more important popup close and refuse the others', async () => {
    const { HIGH, MEDIUM, LOW } = popups.PRIORITY;
    const question = ask('question', MEDIUM);
    const alarm = ask('alarm', HIGH);
    expect(titles()).toEqual(['alarm']);
    expect(await question).toEqual({ confirmed: undefined });
    expect(await ask('hint', LOW)).toBeUndefined();
    expect(await popups.confirm({ title: 'sure' })).toBe(false);
    await expect(TestBed.inject(Popup).leaveViewConfirm()).rejects.toBeUndefined();

    TestBed.inject(HookService).execute('RESET_APP');
    expect(await alarm).toEqual({ confirmed: undefined });
    expect(titles()).toEqual([]);
  });

  it.each([
    { how: 'replaces', more: {}, open: ['second'] },
    { how: 'lies on', more: { stackOnSamePriority: true }, open: ['first', 'second'] },
    { how: 'gives way to', more: { ignoreNewOnSamePriority: true }, open: ['first'] },
  ])('a popup of the same priority $how the open one', ({ more, open }) => {
    void ask('first', 10);
    void ask('second', 10, more);
    expect(titles()).toEqual(open);
  });

  it('answers what was tapped, and keeps the back button from what lies behind', async () => {
    const page = TestBed.createComponent(PopupHost);
    const answer = popups.confirm({ title: 'Leave?' });
    backButton.back();
    page.detectChanges();
    const [no, yes] = [...viewOf(page).querySelectorAll<HTMLElement>('ion-button')];
    expect(no.textContent?.trim()).not.toBe(yes.textContent?.trim());
    yes.click();
    expect(await answer).toBe(true);

    const closable = ask('Pick', 10, { closeWithBackButton: true });
    backButton.back();
    expect(await closable).toEqual({ confirmed: undefined });
  });

  it('shows markup of a name as text', () => {
    const page = TestBed.createComponent(PopupHost);
    void popups.create({ isAlert: true, title: '<img src=x onerror=alert(1)>' });
    page.detectChanges();
    expect(viewOf(page).querySelector('img')).toBeNull();
    expect(viewOf(page).textContent).toContain('<img');
  });

  it('locks its only button and leaves the end to the caller', async () => {
    vi.useFakeTimers();
    const page = TestBed.createComponent(PopupHost);
    const onClick = vi.fn((lock: () => void) => lock());
    const controls = await popups.create({
      title: 'Alarm',
      lockedButton: { nameI18n: 'CONFIRM', disabledNameI18n: 'PLEASE_WAIT', onClick },
    });
    page.detectChanges();
    viewOf(page).querySelector<HTMLElement>('ion-button')!.click();
    const text = popups.open[0].lockedText;
    const dots: (string | undefined)[] = [];
    for (let step = 0; step < 4; step++) {
      vi.advanceTimersByTime(500);
      dots.push(popups.open[0].lockedText?.replace(text!, ''));
    }
    expect(dots).toEqual(['.', '..', '...', '']);
    controls!.popup.close('done');
    expect(await controls!.result).toEqual({ confirmed: 'done' });
    controls!.disableButton('PLEASE_WAIT');
    expect(vi.getTimerCount()).toBe(0);
    vi.useRealTimers();
  });
});
