/*
 * Lets a text be typed and hands it to the parent through events; it neither stores nor sends
 * anything itself.
 */
import { AfterViewInit, Component, ElementRef, EventEmitter, Input, Output, ViewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton } from '@ionic/angular';
import type { TranslationKey } from 'core/utils/translation/LanguageEnglish';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** A text for others to read. */
@Component({
  selector: 'comment-form',
  imports: [FormsModule, IonButton, TranslatePipe],
  templateUrl: './CommentForm.html',
  styleUrl: './CommentForm.scss',
})
export class CommentForm implements AfterViewInit {
  @Input() text = '';
  /** Small screens have room for `SEND` only. */
  @Input() sendLabel: TranslationKey = 'SEND';
  @Output() readonly textChange = new EventEmitter<string>();
  @Output() readonly send = new EventEmitter<string>();
  @Output() readonly discard = new EventEmitter<void>();
  @ViewChild('field') private readonly field!: ElementRef<HTMLTextAreaElement>;

  /**
   * The field exists only once the view is built, so the focus cannot be set any earlier.
   */
  ngAfterViewInit(): void {
    this.field.nativeElement.focus();
  }

  /**
   * ' Closed \n' is emitted as 'Closed', and nothing is emitted for blanks alone. `text` itself
   * stays as typed: closing the form is up to the parent.
   */
  submit(): void {
    const text = this.text.trim();
    if (text) this.send.emit(text);
  }
}
