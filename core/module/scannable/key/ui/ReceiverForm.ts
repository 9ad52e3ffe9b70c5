import { AfterViewInit, Component, ElementRef, EventEmitter, Input, Output, ViewChild } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import type { Receiver } from 'core/module/scannable/key/KeyBroker';
import { SignatureField } from 'core/utils/forms/signature/SignatureField';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** Who outside of the company gets a key, with his signature. */
@Component({
  selector: 'receiver-form',
  imports: [FormsModule, IonButton, IonContent, IonFooter, SignatureField, TranslatePipe],
  templateUrl: './ReceiverForm.html',
  styles: ':host { display: contents; }',
})
export class ReceiverForm implements AfterViewInit {
  @Input({ required: true }) receiver!: Receiver;
  @Input() isBusy = false;
  @Output() readonly done = new EventEmitter<Receiver>();
  @ViewChild('nameField') private readonly nameField!: ElementRef<HTMLInputElement>;

  get isComplete(): boolean {
    return !!this.receiver.name.trim() && !!this.receiver.signature;
  }

  ngAfterViewInit(): void {
    this.nameField.nativeElement.focus();
  }

  send(): void {
    if (this.isComplete) this.done.emit({ ...this.receiver });
  }
}
