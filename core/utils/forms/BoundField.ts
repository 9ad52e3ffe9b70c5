import { Directive, Input, booleanAttribute } from '@angular/core';
import { ControlValueAccessor } from '@angular/forms';

/**
 * Base of the form fields that are more than one HTML field: `<image-field [(ngModel)]="photo" required />`.
 * `(ngModelChange)` tells of every answer of the user, also when a list was changed in place.
 *
 * A field provides itself: `{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ImageField), multi: true }`.
 */
@Directive()
export abstract class BoundField<T> implements ControlValueAccessor {
  /** Angular's own `required` keeps the form invalid; this one is for the mark on the field. */
  @Input({ transform: booleanAttribute }) required = false;
  value?: T | null;
  isDisabled = false;
  protected onTouched: () => void = () => undefined;
  private onChange: (value?: T | null) => void = () => undefined;

  writeValue(value: T | null): void {
    this.value = value;
  }

  registerOnChange(onChange: (value?: T | null) => void): void {
    this.onChange = onChange;
  }

  registerOnTouched(onTouched: () => void): void {
    this.onTouched = onTouched;
  }

  setDisabledState(isDisabled: boolean): void {
    this.isDisabled = isDisabled;
  }

  protected answer(value?: T | null): void {
    this.value = value;
    this.onTouched();
    this.onChange(value);
  }
}
