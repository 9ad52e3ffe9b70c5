import { TestBed } from '@angular/core/testing';
import { ClickDetection } from 'core/utils/ClickDetection';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';

describe('The detection of touches', () => {
  it('hears of a click that its button keeps to itself, and logs where it was', () => {
    const quiet = vi.fn();
    const touched = vi.fn();
    TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: { file: { quiet } } }] });
    TestBed.inject(ClickDetection).init();
    TestBed.inject(HookService).register('SCREEN_TOUCHED', touched);

    const button = document.createElement('button');
    button.className = 'quiet full';
    button.textContent = 'a'.repeat(150);
    button.addEventListener('click', (event) => event.stopPropagation());
    document.body.append(button);
    const middle = { clientX: window.innerWidth / 2, clientY: window.innerHeight / 2 };
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, ...middle }));
    button.dispatchEvent(new Event('touchstart', { bubbles: true }));
    button.remove();

    expect(touched).toHaveBeenCalledTimes(2);
    const record = { text: 'a'.repeat(100), tag: 'BUTTON', attr: ['quiet', 'full'], area: '50x50' };
    expect(quiet.mock.calls).toEqual([['Click', expect.objectContaining(record)]]);
  });
});
