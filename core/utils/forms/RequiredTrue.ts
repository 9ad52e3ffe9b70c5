import { Directive, forwardRef } from '@angular/core';
import { CheckboxRequiredValidator, NG_VALIDATORS } from '@angular/forms';

/** A required check box or toggle is answered only when it is on, as with the ones of HTML. */
@Directive({
  selector: 'ion-checkbox[required][ngModel], ion-toggle[required][ngModel]',
  providers: [{ provide: NG_VALIDATORS, useExisting: forwardRef(() => RequiredTrue), multi: true }],
})
export class RequiredTrue extends CheckboxRequiredValidator {}
