/*
 * Fires DOM events at elements in `document.body` and checks what `ClickDetection` makes of them:
 * executions of `SCREEN_TOUCHED` and the record handed to `log.file.quiet`. `init()` has to run
 * before an event is fired, since it puts the listeners on the body, and the element must hang in
 * the body, or its events never pass them. The listeners are not taken off again, but each set
 * reports to the `HookService` it was injected with, so a test counts on a handler that it
 * registered itself.
 */
import { TestBed } from '@angular/core/testing';
import { ClickDetection } from 'core/utils/ClickDetection';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { screenTable } from 'core/utils/navigation/screenTable';
import { State } from 'core/utils/navigation/State';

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
    // Ends the click at the button, so a bubbling listener on the body would miss it; the
    // capturing one has run by then.
    button.addEventListener('click', (event) => event.stopPropagation());
    document.body.append(button);
    const middle = { clientX: window.innerWidth / 2, clientY: window.innerHeight / 2 };
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, ...middle }));
    button.dispatchEvent(new Event('touchstart', { bubbles: true }));
    button.remove();

    // One for the click and one for the `touchstart`; only the click is logged, so `quiet` has a
    // single call.
    expect(touched).toHaveBeenCalledTimes(2);
    const record = { text: 'a'.repeat(100), tag: 'BUTTON', attr: ['quiet', 'full'], area: '50x50' };
    expect(quiet.mock.calls).toEqual([['Click', expect.objectContaining(record)]]);
  });

  it('knows that whoever writes is there', () => {
    const touched = vi.fn();
    TestBed.inject(ClickDetection).init();
    TestBed.inject(HookService).register('SCREEN_TOUCHED', touched);
    const field = document.createElement('textarea');
    document.body.append(field);
    field.dispatchEvent(new Event('input', { bubbles: true }));
    field.remove();
    expect(touched).toHaveBeenCalledOnce();
  });

  it('keeps to itself what stands on the screens that show ids of identity cards', () => {
    const quiet = vi.fn();
    TestBed.configureTestingModule({ providers: [{ provide: Log, useValue: { file: { quiet } } }] });
    TestBed.inject(Screens).current = screenTable.find(({ name }) => name === State.ADMIN_USERS);
    TestBed.inject(ClickDetection).init();
    const user = document.createElement('p');
    user.textContent = 'Tag-Id 04A2B3C4';
    document.body.append(user);
    user.click();
    user.remove();
    expect(quiet).toHaveBeenCalledWith('Click', expect.objectContaining({ state: State.ADMIN_USERS, tag: 'P' }));
    // Searches the whole record, so that the id cannot slip out through a field other than `text`
    // either.
    expect(JSON.stringify(quiet.mock.calls)).not.toContain('04A2B3C4');
  });
});
