import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

@Component({
  imports: [TextTruncate],
  template: `<button type="button" (click)="opened = true">
    <span [text-truncate]="text" [charsThreshold]="10" [showLessLabel]="canFold"></span>
  </button>`,
})
class Entry {
  text = '';
  canFold = true;
  opened = false;
}

describe('A long text', () => {
  function show(text: string, canFold = true) {
    const entry = TestBed.createComponent(Entry);
    Object.assign(entry.componentInstance, { text, canFold });
    entry.detectChanges();
    const element = entry.nativeElement as HTMLElement;
    return {
      entry: entry.componentInstance,
      read: () => element.textContent.replace(/\s+/g, ' ').trim(),
      tap: () => {
        element.querySelector<HTMLElement>('.text-truncate-toggle-link')?.click();
        entry.detectChanges();
      },
    };
  }

  it('is folded and unfolded without a tap on the entry around it', () => {
    const { entry, read, tap } = show('1234567890A');
    expect(read()).toBe('1234567890... More');
    tap();
    expect(read()).toBe('1234567890A Less');
    tap();
    expect(read()).toBe('1234567890... More');
    expect(entry.opened).toBe(false);
  });

  it('stays whole when it just fits, and open when it cannot be folded again', () => {
    expect(show('1234567890').read()).toBe('1234567890');
    const { read, tap } = show('1234567890A', false);
    tap();
    expect(read()).toBe('1234567890A');
  });
});
