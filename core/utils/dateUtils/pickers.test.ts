/*
 * Drives both fields inside a form, together with the hosts for dialogs and popups, under a fake
 * clock. Before each test the clock is set and Form is rendered; tap() clicks the first match, and
 * settle() lets timers and rendering catch up. The tests then compare the model, the reported
 * changes and the visible text.
 */
import { Component } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { FormsModule } from '@angular/forms';
import { BackButtonService } from 'core/utils/BackButtonService';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { DatePickerField } from 'core/utils/dateUtils/DatePickerField';
import { TimePickerField } from 'core/utils/dateUtils/TimePickerField';
import { ModalHost } from 'core/utils/modal/ModalHost';
import { PopupHost } from 'core/utils/popup/PopupHost';

@Component({
  imports: [DatePickerField, FormsModule, ModalHost, PopupHost, TimePickerField],
  template: `
    <form #form="ngForm">
      <date-picker name="day" [(ngModel)]="day" (ngModelChange)="changes.push($event)" required />
      <date-picker name="past" [(ngModel)]="past" disableFutureSelection=" True" />
      <time-picker name="begin" [(ngModel)]="begin" (ngModelChange)="changes.push($event)" />
      <output>{{ form.valid }}</output>
    </form>
    <modal-host />
    <popup-host />
  `,
})
class Form {
  day?: string;
  /**
   * Its field gets disableFutureSelection as the text " True", which has to be read as true for
   * the bounds to apply.
   */
  past?: string;
  begin?: string;
  /**
   * Filled by the fields of day and begin in the order they report; the field of past adds
   * nothing.
   */
  readonly changes: unknown[] = [];
}

describe('The fields for dates and times', () => {
  let page: ComponentFixture<Form>;
  let element: HTMLElement;

  beforeAll(registerIcons);

  beforeEach(async () => {
    // Months count from zero, so this is 15 June 2025, 10:00.
    vi.useFakeTimers({ now: new Date(2025, 5, 15, 10, 0) });
    page = TestBed.createComponent(Form);
    element = page.nativeElement as HTMLElement;
    await settle();
  });

  afterEach(() => vi.useRealTimers());

  async function settle(ms = 0): Promise<void> {
    page.detectChanges();
    await vi.advanceTimersByTimeAsync(ms);
    page.detectChanges();
  }

  async function tap(selector: string, text = ''): Promise<void> {
    const found = [...element.querySelectorAll<HTMLElement>(selector)].find((each) => each.textContent.includes(text));
    found!.click();
    await settle(400);
  }

  const shown = (selector: string) => element.querySelector(selector)!.textContent.trim();

  it('keep a picked day as its calendar date, and report a day that is picked again only once', async () => {
    page.componentInstance.day = '2024-03-05';
    await settle();
    expect(shown('date-picker')).toBe('05.03.2024');
    expect(shown('output')).toBe('true');

    // The first round reports the day although it equals the value, the second does not, which
    // leaves one change.
    for (let round = 0; round < 2; round++) {
      await tap('date-picker button');
      await tap('.day.selected');
    }
    expect(page.componentInstance.changes).toEqual(['2024-03-05']);

    await tap('date-picker button');
    await tap('.day', '31');
    expect(page.componentInstance.day).toBe('2024-03-31');
  });

  it('leave the day alone when the calendar is closed without one', async () => {
    await tap('date-picker button');
    expect(element.querySelectorAll('.day')).toHaveLength(30);
    TestBed.inject(BackButtonService).back();
    await settle();
    expect(element.querySelector('.day')).toBeNull();
    expect(page.componentInstance.changes).toEqual([]);
    // The required day is still empty, so the form is not valid.
    expect(shown('output')).toBe('false');
  });

  it('offer the last year up to today where the future makes no sense', async () => {
    const offered = () => [...element.querySelectorAll('.day:not(:disabled)')].map((day) => day.textContent.trim());
    page.componentInstance.past = '1999-01-01';
    await settle();
    await tap('date-picker:nth-of-type(2) button');
    // 1999 lies before the earliest day, 2024-06-15, so the dialog opens on June 2024 and offers
    // the 15th to the 30th: 16 days.
    expect(offered()).toEqual(Array.from({ length: 16 }, (_day, index) => String(index + 15)));
    await tap('.buttons ion-button:last-child');
    expect(page.componentInstance.past).toBe('2025-06-15');

    await tap('date-picker:nth-of-type(2) button');
    expect(offered()).toHaveLength(15);
    const steps = element.querySelectorAll<HTMLButtonElement>('.steps button');
    // One can step back to May, but July 2025 begins after the latest day.
    expect([...steps].map(({ disabled }) => disabled)).toEqual([false, true]);

    TestBed.inject(BackButtonService).back();
    // The bounds are worked out on each opening, so the same field now offers the 16th too.
    vi.setSystemTime(new Date(2025, 5, 16, 0, 5)); // the form has been open since before midnight
    await tap('date-picker:nth-of-type(2) button');
    expect(offered().at(-1)).toBe('16');
  });

  it('take a typed time, and open one popup for two quick taps', async () => {
    const inputs = () => [...element.querySelectorAll<HTMLInputElement>('time-popup input')];
    const button = element.querySelector<HTMLElement>('time-picker button')!;
    button.click();
    // No time passes between the two clicks, so the second one meets the lock.
    button.click();
    await settle(300);
    expect(inputs().map(({ value }) => value)).toEqual(['10', '00']);

    inputs()[0].value = '7';
    inputs()[0].dispatchEvent(new Event('input'));
    // 60 is above the highest minute, 59, so apply() returns early and begin stays unset.
    inputs()[1].value = '60';
    inputs()[1].dispatchEvent(new Event('input'));
    element.querySelector('time-popup form')!.dispatchEvent(new Event('submit'));
    await settle();
    expect(page.componentInstance.begin).toBeUndefined();

    inputs()[1].value = '5';
    inputs()[1].dispatchEvent(new Event('input'));
    element.querySelector('time-popup form')!.dispatchEvent(new Event('submit'));
    await settle();
    expect(page.componentInstance.begin).toBe('07:05');
    expect(shown('time-picker')).toBe('07:05');

    // With the 300 ms waited after the clicks this makes 600, which is past the lock of 500 ms;
    // otherwise the next tap would be ignored.
    await settle(300);
    await tap('time-picker button');
    await tap('time-popup ion-button');
    expect(page.componentInstance.changes).toEqual(['07:05']);
  });
});
