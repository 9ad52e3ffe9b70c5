import { Component, ElementRef, EventEmitter, Input, OnDestroy, OnInit, Output, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { BackButtonService } from 'core/utils/BackButtonService';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

let headers = 0;

/** The title row of a dialog: a way back inside the dialog if it has one, the title, and the cross that closes it. */
@Component({
  selector: 'modal-header',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './ModalHeader.html',
  styleUrl: './ModalHeader.scss',
})
export class ModalHeader implements OnDestroy, OnInit {
  @Input() title: KeyOrText = '';
  // eslint-disable-next-line @angular-eslint/no-output-native -- only <dialog> has an event of this name
  @Output() readonly close = new EventEmitter<void>();
  @Output() readonly back = new EventEmitter<void>();
  readonly titleId = `modal-title-${++headers}`;
  private readonly backButton = inject(BackButtonService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly goBack = () => this.back.emit();

  /** The dialog is called by its title. */
  ngOnInit(): void {
    this.element.closest('[role=dialog]')?.setAttribute('aria-labelledby', this.titleId);
    // The phone's button leads where the arrow does, and closes the dialog only from its first page.
    if (this.back.observed) this.backButton.setTemporaryListener(this.goBack);
  }

  ngOnDestroy(): void {
    this.backButton.unSetTemporaryListener(this.goBack);
  }
}
