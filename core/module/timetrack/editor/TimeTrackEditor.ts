import {
  Component,
  EventEmitter,
  Input,
  OnChanges,
  Output,
  SimpleChange,
  booleanAttribute,
  inject,
} from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { pause, play, stop } from 'ionicons/icons';
import type { TimeTrackActions } from 'core/module/timetrack/TimeTrackActions';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { isTold } from 'core/utils/loading/isTold';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { isSafe, type Sent } from 'core/utils/sync/isSafe';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ pause, play, stop });

/** The user sees that his tap has arrived before the work begins. */
const DRAWN_MS = 50;
/** Other buttons stand under his thumb than he has seen. */
const REST_MS = 700;

const TOLD: Record<keyof TimeTrackActions, KeyOrText> = {
  start: 'TIME_TRACK_ACTIVATED',
  stop: 'TIME_TRACK_DEACTIVATED',
  pause: 'TIME_TRACK_PAUSED',
  resume: 'TIME_TRACK_ACTIVATED',
};

/** The buttons of a clock, whose ever it is. One tap is one action, however often a cold thumb taps. */
@Component({
  selector: 'time-track-editor',
  imports: [IonButton, IonIcon, TranslatePipe],
  templateUrl: './TimeTrackEditor.html',
})
export class TimeTrackEditor implements OnChanges {
  /** None while the clock stands. */
  @Input() timeTrack?: WorkTimeTrack | null;
  @Input({ required: true }) clock!: TimeTrackActions;
  @Input() startLocale: KeyOrText = 'START';
  @Input() stopLocale: KeyOrText = 'STOP';
  /** Only a checkpoint starts it. */
  @Input({ transform: booleanAttribute }) startDisabled = false;
  @Input({ transform: booleanAttribute }) stopDisabled = false;
  /** Nobody waits for the server. */
  @Input({ transform: booleanAttribute }) offline = false;
  @Output() readonly success = new EventEmitter<void>();
  private readonly locker = inject(AsyncActionLocker);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);
  private isBusy = false;
  private rest?: ReturnType<typeof setTimeout>;

  get locked(): boolean {
    return this.isBusy || !!this.rest;
  }

  /** The server or a checkpoint may change the clock while he taps. */
  ngOnChanges({ timeTrack }: { timeTrack?: SimpleChange }): void {
    if (timeTrack && !timeTrack.firstChange && !this.isBusy) this.restFromTaps();
  }

  async run(action: keyof TimeTrackActions): Promise<void> {
    if (this.locked) return;
    this.isBusy = true;
    await this.time.delay(DRAWN_MS);
    try {
      const sent = await (this.offline ? this.clock[action]() : this.runOnline(action));
      this.vibration.vibrate();
      if (isSafe(sent)) this.toasts.showLongToast(TOLD[action]);
      this.success.emit();
      this.restFromTaps(); // a pause is no other clock
    } catch (failure) {
      if (!this.offline && !isTold(failure)) this.toasts.showShortToast('UNEXPECTED_ERROR');
    } finally {
      this.isBusy = false;
    }
  }

  private restFromTaps(): void {
    clearTimeout(this.rest);
    this.rest = setTimeout(() => (this.rest = undefined), REST_MS);
  }

  private async runOnline(action: keyof TimeTrackActions): Promise<Sent> {
    const sent = await this.locker.load((canceller) => this.clock[action](canceller), {
      stopProgressOnSuccess: true,
      showToastOnLostConnection: true,
    });
    if (!sent) throw new Error('Failed while another action had begun');
    return sent;
  }
}
