import { Component, EventEmitter, Input, OnInit, Output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';

addIcons({ createOutline });

/** The icon would stand in the way of a longer text. */
const ICON_UP_TO = 30;

/** A text area that hands on what is typed, without the blanks around it. */
@Component({
  selector: 'free-text',
  imports: [IonIcon],
  template: `
    <textarea
      #area
      class="input"
      [rows]="rows"
      [value]="typed"
      [placeholder]="placeholder"
      [attr.aria-label]="placeholder"
      (input)="type(area.value)"
    ></textarea>
    @if (typed.length <= ICON_UP_TO) {
      <ion-icon name="create-outline" aria-hidden="true" />
    }
  `,
  styleUrl: './FreeText.scss',
})
export class FreeText implements OnInit {
  @Input() text?: string;
  @Input() placeholder = '';
  @Input() rows = 5;
  @Output() readonly textChange = new EventEmitter<string>();
  readonly ICON_UP_TO = ICON_UP_TO;
  /** Keeps its blanks, or the one between two words would vanish before the second is typed. */
  typed = '';

  ngOnInit(): void {
    this.typed = this.text ?? '';
  }

  type(text: string): void {
    this.typed = text;
    this.textChange.emit(text.trim());
  }
}
