import { Component, Input, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { radioOutline } from 'ionicons/icons';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { Platform } from 'core/utils/platform/Platform';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ radioOutline });

/** Asks the user to scan a tag, or tells what keeps the phone from reading any. */
@Component({
  selector: 'nfc-info',
  imports: [IonButton, IonIcon, TranslatePipe],
  templateUrl: './NfcInfo.html',
  styleUrl: './NfcInfo.scss',
})
export class NfcInfo {
  @Input() label?: KeyOrText;
  readonly nfc = inject(HardwareStatus).nfc;
  readonly isIOS = inject(Platform).isIOS;
  private readonly diagnostics = inject(DiagnosticService);

  openSettings(): void {
    this.diagnostics.switchToNFCSettings().catch(() => undefined); // the button stays
  }
}
