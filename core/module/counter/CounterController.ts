import { AfterViewInit, Component, ElementRef, OnDestroy, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { add, arrowDown, arrowUp, chevronUp, remove, settingsOutline } from 'ionicons/icons';
import { CounterSettings } from 'core/module/counter/CounterSettings';
import { CounterSettingsModal, type CounterDialog } from 'core/module/counter/CounterSettingsModal';
import { CounterUserStorage, type Count } from 'core/module/counter/CounterUserStorage';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import * as _ from 'core/utils/_';
import { AudioService } from 'core/utils/audio/AudioService';
import { Log } from 'core/utils/log/Log';
import { ModalService } from 'core/utils/modal/ModalService';
import { onSwipe } from 'core/utils/onSwipe';
import { InsomniaService } from 'core/utils/phone/InsomniaService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ add, arrowDown, arrowUp, chevronUp, remove, settingsOutline });

/** So that the guard can tell them apart without looking. */
const ONE_IN_MS = 100;
const ONE_OUT_MS = [70, 100, 70];
const TOO_MANY_MS = 500;

/** Counts who comes and goes at an entrance. */
@Component({
  selector: 'counter-view',
  imports: [HeaderTitleElement, IonContent, IonIcon, TranslatePipe],
  templateUrl: './CounterView.html',
  styleUrl: './CounterView.scss',
})
export class CounterController implements AfterViewInit, OnDestroy {
  present: Count = { count: 0, upCount: 0, downCount: 0 };
  settings = new CounterSettings();
  private readonly audio = inject(AudioService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly insomnia = inject(InsomniaService);
  private readonly log = inject(Log);
  private readonly modals = inject(ModalService);
  private readonly storage = inject(CounterUserStorage);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);
  private stopSwipes?: () => void;

  /** "07", or with the limit "07 / 100". */
  get display(): string {
    const { thresholdWarning, threshold } = this.settings;
    return _.padTime(this.present.count) + (thresholdWarning ? ` / ${threshold}` : '');
  }

  get isOverLimit(): boolean {
    return this.settings.thresholdWarning && this.present.count > this.settings.threshold;
  }

  beforeEnter(): void {
    this.present = this.storage.getCount();
    const chosen = this.storage.getSettings();
    if (!chosen) return;
    this.settings = chosen;
    void this.keepAwake(chosen.keepAlive);
  }

  ngAfterViewInit(): void {
    this.stopSwipes = onSwipe(this.element, (direction) => {
      if (direction === 'up') this.count(1);
      if (direction === 'down') this.count(-1);
    });
  }

  beforeLeave(): void {
    void this.keepAwake(false);
  }

  ngOnDestroy(): void {
    this.stopSwipes?.();
  }

  /** Stored at once: no step is lost, however fast the guard taps. */
  count(step: 1 | -1): void {
    const { count, upCount, downCount } = this.present;
    this.present = {
      count: count + step,
      upCount: upCount + Number(step > 0),
      downCount: downCount + Number(step < 0),
    };
    this.storage.setCount(this.present);
    this.confirm(step);
  }

  async showSettings(): Promise<void> {
    const { settings, present } = this;
    const chosen = await this.modals.ask<CounterDialog, CounterDialog>({
      component: CounterSettingsModal,
      name: 'CounterSettingsModal',
      scopeParams: { settings: { ...settings }, count: present.count },
      backdropClickToClose: false,
    });
    if (chosen) this.apply(chosen);
  }

  private apply({ settings, count }: CounterDialog): void {
    if (count !== this.present.count) {
      this.present = { count, upCount: Math.max(count, 0), downCount: Math.max(-count, 0) };
      this.storage.setCount(this.present);
    }
    this.settings = new CounterSettings(settings);
    this.storage.setSettings(this.settings);
    this.toasts.showShortToast('SETTINGS_SAVED');
    void this.keepAwake(!!settings.keepAlive);
  }

  private confirm(step: 1 | -1): void {
    const { BEEP, CLICK, DE_CLICK } = this.audio.SOUNDS;
    const { sound, vibration } = this.settings;
    if (vibration) this.vibration.vibrate(step > 0 ? ONE_IN_MS : ONE_OUT_MS);
    if (step > 0 && this.isOverLimit) {
      void this.audio.play(BEEP);
      this.vibration.vibrate(TOO_MANY_MS);
      this.toasts.showShortToast('LIMIT_EXCEEDED');
    } else if (sound) {
      void this.audio.play(step > 0 ? CLICK : DE_CLICK);
    }
  }

  private async keepAwake(isWanted: boolean): Promise<void> {
    if (!isWanted && !this.insomnia.active) return;
    try {
      await (isWanted ? this.insomnia.keepAwake() : this.insomnia.allowSleepAgain());
      this.toasts.showLongToast(isWanted ? 'INSOMNIA_ACTIVATED' : 'INSOMNIA_DEACTIVATED');
    } catch (error) {
      this.log.warn('The phone does not let the screen be kept on or off', error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
    }
  }
}
