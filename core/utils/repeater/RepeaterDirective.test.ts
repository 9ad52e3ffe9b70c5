/*
 * Renders the display for a repeater whose fields are set by hand, without starting a run, and
 * compares the text it shows.
 */
import { TestBed } from '@angular/core/testing';
import { Repeater } from 'core/utils/repeater/Repeater';
import { RepeaterDirective } from 'core/utils/repeater/RepeaterDirective';

describe('The display of a repeater', () => {
  it('says that the app connects, and counts from the second attempt on', () => {
    const fixture = TestBed.createComponent(RepeaterDirective);
    const repeater = new Repeater(() => Promise.resolve());
    fixture.componentRef.setInput('instance', repeater);
    const text = (state: Partial<Repeater>) => {
      // The states add up: the last call changes only `attempts`, and `active` stays true from the
      // one before.
      Object.assign(repeater, state);
      // Changing fields of the same object does not tell Angular of a change, so the view is
      // marked by hand.
      fixture.changeDetectorRef.markForCheck();
      fixture.detectChanges();
      return (fixture.nativeElement as HTMLElement).textContent?.replace(/\s+/g, ' ').trim();
    };
    expect(text({ active: false })).toBe('');
    expect(text({ active: true, attempts: 1 })).toBe('Connecting to server...');
    expect(text({ attempts: 2 })).toBe('Connecting to server...Attempt 2');
  });
});
