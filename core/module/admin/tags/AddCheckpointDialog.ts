import { AfterViewInit, Component, ElementRef, ViewChild, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import type { AdminAddCheckpointController } from 'core/module/admin/tags/AdminAddCheckpointController';
import { fact, FactList } from 'core/utils/lists/FactList';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What the new checkpoint is called. */
@Component({
  selector: 'add-checkpoint-dialog',
  imports: [FactList, FormsModule, IonButton, IonContent, IonFooter, ModalHeader, TranslatePipe],
  templateUrl: './AddCheckpointDialog.html',
})
export class AddCheckpointDialog implements AfterViewInit {
  readonly modal = inject<ModalHandle<AdminAddCheckpointController>>(ModalHandle);
  readonly tag = this.modal.p.oTag!;
  readonly facts = [
    fact('TAG_ID', this.tag.classifier),
    fact('CUSTOMER', this.tag.parent?.parent?.name),
    fact('ZONE', this.tag.parent?.name),
  ];
  @ViewChild('nameField') private readonly nameField!: ElementRef<HTMLTextAreaElement>;

  /** Sixty tags in an afternoon: each tap counts. The dialog itself takes the focus first. */
  ngAfterViewInit(): void {
    setTimeout(() => this.nameField.nativeElement.focus());
  }
}
