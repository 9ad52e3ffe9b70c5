import { Directive, ElementRef, forwardRef, inject } from '@angular/core';
import { NG_VALIDATORS, ValidationErrors, Validator } from '@angular/forms';

/** The field shows "1e" or "-", and its value is none: without this an optional one would count as left empty. */
@Directive({
  selector: 'input[type=number][ngModel]',
  providers: [{ provide: NG_VALIDATORS, useExisting: forwardRef(() => ValidNumber), multi: true }],
})
export class ValidNumber implements Validator {
  private readonly input = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  validate(): ValidationErrors | null {
    return this.input.validity?.badInput ? { number: true } : null;
  }
}
