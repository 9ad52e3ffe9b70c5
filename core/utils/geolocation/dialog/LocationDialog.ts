import { Component, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { mapOutline } from 'ionicons/icons';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { LocationTools } from 'core/utils/geolocation/LocationTools';
import type { Position } from 'core/utils/geolocation/Position';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { DurationDirective } from 'core/utils/timer/DurationDirective';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import { numberText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ mapOutline });

const WORTH_TELLING_METRES = 50;

@Component({
  selector: 'location-dialog',
  imports: [DurationDirective, IonButton, IonIcon, LabelPipe, ModalHeader, TextTruncate, TranslatePipe],
  templateUrl: './LocationDialog.html',
  styleUrl: './LocationDialog.scss',
})
export class LocationDialog {
  /** Newest first; grows while the dialog is open. */
  readonly modal = inject<ModalHandle<Position[]>>(ModalHandle);
  readonly locations = inject(LocationService);
  private readonly browser = inject(InAppBrowser);
  private readonly tools = inject(LocationTools);

  /** From the newest position, in metres; nothing when it is near. */
  distance(position: Position): string | undefined {
    const metres = Math.round(this.tools.distanceInMeter(position, this.modal.p[0]) * 100) / 100;
    return metres > WORTH_TELLING_METRES ? numberText(metres, 2) : undefined;
  }

  openPosition({ latitude, longitude }: Position): void {
    this.browser.openAddress(`${latitude},${longitude}`);
  }
}
