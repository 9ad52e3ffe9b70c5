/*
 * Shows a status as a label with its translated text and, where LOOKS knows the status, an icon
 * and a colour. The component and statusColour() read the same table, so the label and a text
 * elsewhere agree on the colour.
 */
import { Component, Input } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { checkmark, close, ellipseOutline, pause, play, timeOutline, trashOutline } from 'ionicons/icons';
import type { StatusValue } from 'core/module/status/Status';
import { TranslateStatusPipe } from 'core/utils/filters/TranslateStatusPipe';

// The icon names in LOOKS refer to what is registered here, in kebab case: ellipseOutline is used
// as 'ellipse-outline'. A new look with another icon needs it added here too.
addIcons({ checkmark, close, ellipseOutline, pause, play, timeOutline, trashOutline });

/**
 * Partial on purpose of the type: 'proposed' and 'pending' have no look and appear as text without
 * icon or colour.
 */
const LOOKS: Partial<Record<StatusValue, { icon: string; colour: string }>> = {
  started: { icon: 'play', colour: 'calm' },
  finished: { icon: 'checkmark', colour: 'balanced' },
  paused: { icon: 'pause', colour: 'energized' },
  not_started: { icon: 'ellipse-outline', colour: '' },
  approved: { icon: 'checkmark', colour: 'balanced' },
  waiting_for_approval: { icon: 'time-outline', colour: 'energized' },
  rejected: { icon: 'close', colour: 'assertive' },
  deleted: { icon: 'trash-outline', colour: 'assertive' },
};

/** Also where it stands in a text of its own. */
export function statusColour(status: StatusValue | undefined): string | undefined {
  // Undefined for a missing status and for one without a look, but an empty string for
  // 'not_started', which has an icon and no colour.
  return status && LOOKS[status]?.colour;
}

/** How far a piece of work is: `<status-label [status]="job.status" />`. */
@Component({
  selector: 'status-label',
  imports: [IonIcon, TranslateStatusPipe],
  template: `
    @if (status) {
      <span class="label" [class]="look?.colour">
        @if (look) {
          <ion-icon [name]="look.icon" aria-hidden="true" />
        }
        {{ status | translateStatus }}
      </span>
    }
  `,
  styles: `
    :host {
      display: contents;
    }

    ion-icon {
      vertical-align: -2px;
    }
  `,
})
export class StatusLabel {
  @Input() status?: StatusValue;

  get look(): { icon: string; colour: string } | undefined {
    return this.status && LOOKS[this.status];
  }
}
