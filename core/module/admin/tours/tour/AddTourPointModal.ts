import { Component, Injectable, inject } from '@angular/core';
import { bluetoothOutline, locationOutline, radioOutline } from 'ionicons/icons';
import { type MenuItem, MenuList } from 'core/utils/lists/MenuList';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';
import { NfcInfo } from 'core/utils/nfc/NfcInfo';
import { NFCService } from 'core/utils/nfc/NFCService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { Platform } from 'core/utils/platform/Platform';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

type Kind = 'gps' | 'beacon';

const KINDS: readonly (MenuItem & { kind: Kind | 'tag' })[] = [
  { label: 'ADD_NFC', icon: radioOutline, kind: 'tag' },
  { label: 'ADD_GPS', icon: locationOutline, kind: 'gps' },
  { label: 'ADD_BEACON', icon: bluetoothOutline, kind: 'beacon' },
];

@Component({
  selector: 'add-tour-point',
  imports: [MenuList, ModalHeader, NfcInfo, TranslatePipe],
  templateUrl: './AddTourPointModal.html',
  styles: `
    .or {
      display: flex;
      align-items: center;
      gap: 12px;
      color: var(--qlm-muted);

      &::before,
      &::after {
        flex: 1;
        border-top: 1px solid var(--qlm-line);
        content: '';
      }
    }
  `,
})
class AddTourPoint {
  readonly modal = inject<ModalHandle<void, Kind>>(ModalHandle);
  readonly isIOS = inject(Platform).isIOS;
  /** Only an iPhone has to be asked to read a tag. */
  readonly kinds = KINDS.filter(({ kind }) => this.isIOS || kind !== 'tag');
  private readonly nfc = inject(NFCService);
  private readonly vibration = inject(VibrationService);

  choose(kind: Kind | 'tag'): void {
    if (kind !== 'tag') return this.modal.close(kind);
    this.vibration.short();
    this.nfc.startSession();
  }
}

/** Asks what the new point of a tour is. A tag is just scanned: that closes the dialog, and is the screen's business. */
@Injectable({ providedIn: 'root' })
export class AddTourPointModal {
  private readonly modals = inject(ModalService);

  /** Resolves with nothing when the dialog was closed, by the user or by a tag. */
  show(): Promise<Kind | undefined> {
    return this.modals.ask<void, Kind>({
      component: AddTourPoint,
      name: 'AddTourPointModal',
      backdropClickToClose: false,
      fitContent: true,
    });
  }
}
