/*
 * Shows a bound time on a button and lets the user change it in a popup. A tap runs open(), which
 * takes the shared lock, waits for TimePicker and passes the chosen time to answer(). A popup left
 * without a choice changes nothing.
 */
import { Component, Input, forwardRef, inject } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { addIcons } from 'ionicons';
import { timeOutline } from 'ionicons/icons';
import { TimePicker } from 'core/utils/dateUtils/TimePicker';
import { BoundField } from 'core/utils/forms/BoundField';
import { FieldButton } from 'core/utils/forms/FieldButton';
import { Time } from 'core/utils/time/Time';

addIcons({ timeOutline });

const LOCK_MS = 500;

/** A time of day, kept as "HH:mm": `<time-picker name="begin" [(ngModel)]="begin" required />`. */
@Component({
  selector: 'time-picker',
  imports: [FieldButton],
  template: `<field-button
    icon="time-outline"
    [placeholder]="placeholder"
    [isEmpty]="!value"
    [isRequired]="required"
    [isDisabled]="isDisabled"
    (open)="open()"
    >{{ value }}</field-button
  >`,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => TimePickerField), multi: true }],
})
export class TimePickerField extends BoundField<string> {
  @Input() placeholder = '';
  private readonly picker = inject(TimePicker);
  private readonly time = inject(Time);
  private wasPicked = false;

  async open(): Promise<void> {
    // One lock for all fields: two popups would close each other.
    if (this.time.tempLock('time_picker', LOCK_MS)) return;
    // TimePicker rejects when nothing was chosen; turned into undefined, that ends at the next
    // line instead of as an unhandled rejection.
    const time = await this.picker.open(this.value).catch(() => undefined); // no choice is no answer
    if (!time) return;
    if (time !== this.value || !this.wasPicked) this.answer(time);
    // From now on choosing the same time again is not reported.
    this.wasPicked = true;
  }
}
