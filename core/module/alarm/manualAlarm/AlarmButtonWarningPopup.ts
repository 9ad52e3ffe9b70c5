import { Component, Injectable, inject } from '@angular/core';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { PopupService } from 'core/utils/popup/PopupService';
import type { PopupControls } from 'core/utils/popup/PopupSettings';
import { ProgressBar } from 'core/utils/progress/ProgressBar';

const HOLD_MS = 5000;
const FIRST_REPORTS_MS = 4500;
const PATIENCE_AT_FIRST_MS = 500;
const PATIENCE_MS = 200;

interface HoldView {
  percent: number;
}

@Component({
  selector: 'alarm-button-warning-modal',
  imports: [ProgressBar],
  template: `<progress-bar label="MANUAL_ALARM_WILL_BE_EXECUTED_SOON" colour="assertive" [percent]="view.percent" />`,
})
class AlarmButtonWarningModal {
  readonly view = inject<PopupHandle<HoldView>>(PopupHandle).p;
}

/** Shows how soon the held SOS key raises the alarm, so that the guard can still let go. */
@Injectable({ providedIn: 'root' })
export class AlarmButtonWarningPopup {
  private readonly popups = inject(PopupService);
  private view?: HoldView;
  private popup?: PopupControls;
  private closing?: ReturnType<typeof setTimeout>;

  /** To be called again and again while the key is held. */
  open(msLeft: number): void {
    if (!this.view) void this.create((this.view = { percent: 100 }));
    this.view.percent = Math.round((msLeft / HOLD_MS) * 100);
    clearTimeout(this.closing);
    // A key that is let go tells nothing more.
    this.closing = setTimeout(() => this.close(), msLeft > FIRST_REPORTS_MS ? PATIENCE_AT_FIRST_MS : PATIENCE_MS);
  }

  close(): void {
    clearTimeout(this.closing);
    this.popup?.popup.close();
    this.popup = this.view = undefined;
  }

  private async create(view: HoldView): Promise<void> {
    const popup = await this.popups.create({
      priority: this.popups.PRIORITY.MEDIUM_HIGH,
      stackOnSamePriority: true, // a touch of the key does not silence a warning
      returnControls: true,
      titleI18n: 'WARNING',
      subTitleI18n: 'MANUAL_ALARM_WILL_BE_EXECUTED_SOON',
      component: AlarmButtonWarningModal,
      scopeParams: view,
    });
    if (this.view !== view) return popup?.popup.close();
    this.popup = popup;
    if (!popup) return this.close();
    await popup.result;
    if (this.popup === popup) this.close(); // closed from outside
  }
}
