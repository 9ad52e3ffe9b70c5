import { Component, EventEmitter, Input, Output } from '@angular/core';
import { IonIcon, IonSpinner } from '@ionic/angular';

/** The face of a field whose answer is chosen in a dialog: what was chosen, or the placeholder. A label around it names it. */
@Component({
  selector: 'field-button',
  imports: [IonIcon, IonSpinner],
  templateUrl: './FieldButton.html',
  styleUrl: './FieldButton.scss',
})
export class FieldButton {
  @Input() placeholder = '';
  @Input() icon = 'chevron-down';
  @Input() isEmpty = false;
  @Input() isRequired = false;
  @Input() isDisabled = false;
  /** The dialog is on its way. */
  @Input() isBusy = false;
  @Output() readonly open = new EventEmitter<void>();
}
