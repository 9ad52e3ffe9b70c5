import { Component, Injectable, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { alertCircleOutline } from 'ionicons/icons';
import { CheckPoint, type Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { functionsOf } from 'core/module/scannable/checkpoint/ui/functionsOf';
import { Key } from 'core/module/scannable/key/Key';
import { KeyRing } from 'core/module/scannable/key/KeyRing';
import type { Scannable } from 'core/module/scannable/Scannable';
import { userName } from 'core/utils/filters/UserNamePipe';
import type { PersonName } from 'core/utils/helpers/texts';
import { fact, type Fact, FactList } from 'core/utils/lists/FactList';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ModalService } from 'core/utils/modal/ModalService';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { type KeyOrText, translate } from 'core/utils/translation/translate';

addIcons({ alertCircleOutline });

interface TagInfo {
  scannable: Scannable;
  warning?: KeyOrText;
}

@Component({
  selector: 'checkpoint-info-dialog',
  imports: [FactList, IonContent, IonIcon, LabelPipe, ModalHeader],
  templateUrl: './CheckPointInfoDialog.html',
})
class CheckPointInfoDialog {
  readonly modal = inject<ModalHandle<TagInfo>>(ModalHandle);
  readonly facts = factsOf(this.modal.p.scannable);
}

/** Shows what the server knows of a tag. */
@Injectable({ providedIn: 'root' })
export class CheckPointInfoModal {
  private readonly modals = inject(ModalService);

  show(scannable: Scannable, warning?: KeyOrText): void {
    void this.modals.create<TagInfo>({
      component: CheckPointInfoDialog,
      name: 'CheckPointInfoModal',
      scopeParams: { scannable, warning },
      backdropClickToClose: false,
    });
  }
}

/** Whose identity card it is, or who has the key. */
export function userOf(scannable: Scannable): PersonName | undefined {
  const { user } = scannable as { user?: PersonName };
  return user ?? (scannable instanceof Tag ? scannable.accessCard?.user : undefined);
}

function factsOf(scannable: Scannable): Fact[] {
  const { parent } = scannable as { parent?: Place };
  const functions = scannable instanceof CheckPoint ? functionsOf(scannable) : [];
  return [
    fact('TAG_ID', scannable.classifier),
    fact('ID_CARD', userName(userOf(scannable))),
    fact(kindOf(scannable), scannable.name),
    fact('DESCRIPTION', scannable.description),
    fact('CUSTOMER', parent?.parent?.name),
    fact('ZONE', parent?.name),
    { label: 'FUNCTIONS', lines: functions.map(({ text, icon }) => ({ text: translate(text), icon })) },
  ];
}

/** Beacons and geofences are no tags, and say themselves what they are. */
function kindOf(scannable: Scannable): KeyOrText {
  if (scannable instanceof Key) return 'KEY';
  if (scannable instanceof KeyRing) return 'KEY_RING';
  return scannable instanceof Tag ? 'CHECKPOINT' : '';
}
