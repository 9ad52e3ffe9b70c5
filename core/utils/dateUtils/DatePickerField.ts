/*
 * Shows a bound day on a button and lets the user change it in a dialog. A tap runs open(), which
 * hands the current day and the bounds to DateDialog through ModalService and waits for the picked
 * day. That day goes to answer(), while a dialog closed without one leaves the value as it is.
 */
import { Component, Input, forwardRef, inject } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { addIcons } from 'ionicons';
import { calendarOutline } from 'ionicons/icons';
import { CALENDAR_DATE, DateDialog, DateDialogParams } from 'core/utils/dateUtils/DateDialog';
import { BoundField } from 'core/utils/forms/BoundField';
import { FieldButton } from 'core/utils/forms/FieldButton';
import { dayjs } from 'core/utils/helpers/dayjs';
import { toBoolean } from 'core/utils/helpers/texts';
import { ModalService } from 'core/utils/modal/ModalService';

addIcons({ calendarOutline });

/** A day, kept as "YYYY-MM-DD": `<date-picker name="day" [(ngModel)]="day" required />`. */
@Component({
  selector: 'date-picker',
  imports: [FieldButton],
  template: `<field-button
    icon="calendar-outline"
    [placeholder]="placeholder"
    [isEmpty]="!value"
    [isRequired]="required"
    [isDisabled]="isDisabled"
    (open)="open()"
    >{{ shown }}</field-button
  >`,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => DatePickerField), multi: true }],
})
export class DatePickerField extends BoundField<string> {
  @Input() placeholder = '';
  /** Offers the last year up to today. */
  @Input({ transform: toBoolean }) disableFutureSelection = false;
  private readonly modals = inject(ModalService);
  private wasPicked = false;

  get shown(): string {
    // Only the first ten characters are read, so a value such as "2024-03-05T10:00" also shows as
    // 05.03.2024.
    return this.value ? dayjs(this.value.slice(0, CALENDAR_DATE.length)).format('DD.MM.YYYY') : '';
  }

  async open(): Promise<void> {
    const date = await this.modals.ask<DateDialogParams, string>({
      component: DateDialog,
      name: 'DateDialog',
      fitContent: true,
      scopeParams: { ...this.bounds(), selected: this.value?.slice(0, CALENDAR_DATE.length) },
    });
    if (!date) return;
    // The first pick is reported even when it equals the value; after that only a different day
    // is.
    if (date !== this.value || !this.wasPicked) this.answer(date);
    this.wasPicked = true;
  }

  /** As of now: a report that was begun before midnight may be of the new day. */
  private bounds(): Pick<DateDialogParams, 'earliest' | 'latest'> {
    if (!this.disableFutureSelection) return {};
    const today = dayjs();
    // On 2025-06-15 this gives 2024-06-15 to 2025-06-15, and DateDialog offers both end days as
    // well.
    return {
      earliest: today.subtract(1, 'year').format(CALENDAR_DATE),
      latest: today.format(CALENDAR_DATE),
    };
  }
}
