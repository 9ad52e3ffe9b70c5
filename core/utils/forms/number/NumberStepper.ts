import { Component, EventEmitter, Input, Output, booleanAttribute } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { add, remove } from 'ionicons/icons';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ add, remove });

/**
 * For a number that is set in steps; one on a scale, such as a volume, as a slider whose value stands in the label above.
 *
 *     <number-stepper label="AMOUNT" [(value)]="amount" [min]="1" unit="m" />
 *     <number-stepper slider label="VOLUME" [(value)]="volume" [max]="100" [step]="10" />
 */
@Component({
  selector: 'number-stepper',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './NumberStepper.html',
  styleUrl: './NumberStepper.scss',
})
export class NumberStepper {
  @Input({ required: true }) value = 0;
  /** What is set; a screen reader says it. */
  @Input({ required: true }) label: KeyOrText = '';
  @Input() min = 0;
  @Input() max = Infinity;
  @Input() step = 1;
  @Input() unit = '';
  @Input({ transform: booleanAttribute }) slider = false;
  @Input({ transform: booleanAttribute }) isDisabled = false;
  @Output() readonly valueChange = new EventEmitter<number>();

  /** A phone measures with many decimals. */
  get shown(): number {
    return Math.round(this.value * 10) / 10;
  }

  set(value: number): void {
    const allowed = Math.min(this.max, Math.max(this.min, value));
    if (allowed === this.value) return;
    this.value = allowed;
    this.valueChange.emit(allowed);
  }
}
