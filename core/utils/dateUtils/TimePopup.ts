/*
 * Edits a time as two TimeParts, which the popup is closed with as one text. The constructor
 * splits the given time, or the current one, and apply() joins the parts again once both are
 * valid. Until then the popup stays open.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { chevronUp } from 'ionicons/icons';
import { TimePart } from 'core/utils/dateUtils/TimePart';
import { dayjs } from 'core/utils/helpers/dayjs';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ chevronUp });

/** Hours and minutes, typed or stepped with arrows. Closes with "HH:mm". */
@Component({
  selector: 'time-popup',
  imports: [FormsModule, IonButton, IonIcon, TranslatePipe],
  templateUrl: './TimePopup.html',
  styleUrl: './TimePopup.scss',
})
export class TimePopup {
  readonly popup = inject<PopupHandle<string | null | undefined>>(PopupHandle);
  readonly parts: { name: 'HOURS' | 'MINUTES'; time: TimePart }[];

  constructor() {
    // An empty text counts as no time and starts with now. A text without a colon, such as "7",
    // leaves the minutes empty and thus invalid until they are filled in.
    const [hours, minutes = ''] = (this.popup.p || dayjs().format('HH:mm')).split(':');
    this.parts = [
      { name: 'HOURS', time: new TimePart(hours, 23) },
      { name: 'MINUTES', time: new TimePart(minutes, 59) },
    ];
  }

  get isValid(): boolean {
    return this.parts.every(({ time }) => time.isValid);
  }

  pad(): void {
    for (const { time } of this.parts) time.pad();
  }

  /** What is typed replaces what stands there. */
  selectAll(event: FocusEvent): void {
    (event.target as HTMLInputElement).select();
  }

  apply(): void {
    if (!this.isValid) return;
    // Typed text may still be unpadded: "7" and "5" have to become "07:05".
    this.pad();
    this.popup.close(this.parts.map(({ time }) => time.text).join(':'));
  }
}
