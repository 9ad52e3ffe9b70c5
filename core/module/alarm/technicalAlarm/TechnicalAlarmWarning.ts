/*
 * Content of the popup for a lost connection: a request to reconnect and, while the alarm timer
 * runs, the time left.
 */
import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline } from 'ionicons/icons';
import { DurationPipe } from 'core/utils/filters/DurationPipe';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import type { NativeTimer } from 'core/utils/timer/NativeTimer';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cloudOfflineOutline });

@Component({
  selector: 'technical-alarm-warning',
  imports: [DurationPipe, IonIcon, TranslatePipe],
  template: `
    <p>{{ 'PLEASE_TRY_TO_RECONNECT' | translate }}</p>
    <ion-icon name="cloud-offline-outline" aria-hidden="true" />
    @if (timer()?.details; as countdown) {
      <p>{{ 'TECHNICAL_ALARM_WARNING' | translate: { time: countdown.display.ms | duration } }}</p>
    }
  `,
  styleUrl: './TechnicalAlarmWarning.scss',
})
export class TechnicalAlarmWarning {
  /**
   * A function instead of the timer itself, so that the template reads the present one each time
   * it is checked. When it returns nothing, the line with the countdown disappears.
   */
  readonly timer = inject<PopupHandle<() => NativeTimer | undefined>>(PopupHandle).p;
}
