import { Component, Input } from '@angular/core';
import { IonSpinner } from '@ionic/angular';
import { Repeater } from 'core/utils/repeater/Repeater';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Shows that a `Repeater` is at work, and its second and later attempts. */
@Component({
  selector: 'repeater',
  imports: [IonSpinner, TranslatePipe],
  templateUrl: './RepeaterDirective.html',
  styleUrl: './RepeaterDirective.scss',
})
export class RepeaterDirective {
  @Input({ required: true }) instance!: Repeater;
}
