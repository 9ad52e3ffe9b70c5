import { Component, Input, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { radioOutline } from 'ionicons/icons';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import { NFCService } from 'core/utils/nfc/NFCService';
import { Platform } from 'core/utils/platform/Platform';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ radioOutline });

/** Asks the user to scan a tag, or tells what keeps the phone from reading any; not before the phone has said so. */
@Component({
  selector: 'nfc-info',
  imports: [BootstrapPlugin, IonIcon, TranslatePipe],
  templateUrl: './NfcInfo.html',
  styleUrl: './NfcInfo.scss',
})
export class NfcInfo {
  @Input() label?: KeyOrText;
  readonly nfc = inject(HardwareStatus).nfc;
  readonly isIOS = inject(Platform).isIOS;
  readonly groups = inject(NFCService).getDependencies();
}
