import { Component, EventEmitter, Input, Output, booleanAttribute } from '@angular/core';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

let fields = 0;

/**
 * For two or three answers that exclude each other, all of them in sight. More of them stand in a `single-choice`.
 *
 *     <tick-choice label="REPLACEMENT" [options]="[{ value: 'open', label: 'SWAP_SHIFT_OPTION_1' }, …]" [(value)]="kind" />
 */
@Component({
  selector: 'tick-choice',
  imports: [TranslatePipe],
  template: `
    <div role="radiogroup" [attr.aria-label]="label | translate">
      @for (option of options; track option.value) {
        <label class="check">
          <input
            type="radio"
            [name]="name"
            [checked]="option.value === value"
            [disabled]="isDisabled"
            (change)="tick(option.value)"
          />
          {{ option.label | translate }}
        </label>
      }
    </div>
  `,
})
export class TickChoice<T> {
  @Input({ required: true }) options: readonly { value: T; label: KeyOrText }[] = [];
  /** What is asked; a screen reader says it. */
  @Input({ required: true }) label: KeyOrText = '';
  @Input() value?: T;
  @Input({ transform: booleanAttribute }) isDisabled = false;
  @Output() readonly valueChange = new EventEmitter<T>();
  readonly name = `tick-choice-${++fields}`;

  tick(value: T): void {
    this.value = value;
    this.valueChange.emit(value);
  }
}
