/*
 * Draws the bar with two tabs and a fake Scroll, and plays the screen around it: what
 * selectedChange emits goes back into the selected input through show. The await in show lets the
 * microtask run in which the bar leaves a hidden tab.
 */
import { TestBed } from '@angular/core/testing';
import { addIcons } from 'ionicons';
import { list, listOutline } from 'ionicons/icons';
import { Scroll } from 'core/utils/Scroll';
import { Tab, TabBar } from 'core/utils/tabs/TabBar';

describe('The tabs of a screen', () => {
  beforeAll(() => addIcons({ list, listOutline }));

  it('come and go with the rights of the user, and lead to the top or the end', async () => {
    const scroll = { up: vi.fn(), down: vi.fn() };
    TestBed.configureTestingModule({ providers: [{ provide: Scroll, useValue: scroll }] });
    const details: Tab = { title: 'Details', icon: 'list-outline' };
    const comments: Tab = { title: 'Comments', icon: 'list-outline', badge: 12, opensAt: 'end' };
    const bar = TestBed.createComponent(TabBar<Tab>);
    const show = async (tab: Tab) => {
      bar.componentRef.setInput('selected', tab);
      bar.detectChanges();
      await Promise.resolve();
    };
    bar.componentRef.setInput('tabs', [details, comments]);
    bar.componentInstance.selectedChange.subscribe((tab) => void show(tab));
    await show(details);
    const element = bar.nativeElement as HTMLElement;
    const selected = () => element.querySelector('[aria-selected=true]')!.textContent.trim();

    element.querySelectorAll('button')[1].click();
    expect(selected()).toContain('12');
    // Comments open at the end, hence one call of down. The first show only set the input and did
    // not pass through select, so up was not called.
    expect([scroll.up, scroll.down].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);

    comments.isHidden = true;
    // Nobody clicks here: the bar itself emits details, the first tab left, and that accounts for
    // the single call of up.
    await show(comments);
    expect(element.querySelectorAll('button')).toHaveLength(1);
    expect(selected()).toBe('Details');
    expect(scroll.up).toHaveBeenCalledOnce();
  });
});
