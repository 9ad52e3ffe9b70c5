import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { onSwipe } from 'core/utils/onSwipe';
import { Platform } from 'core/utils/platform/Platform';
import { ToastService } from 'core/utils/toast/ToastService';
import { VibrationService } from 'core/utils/phone/VibrationService';

/** An iPhone reads tags only on demand: a swipe to the left, anywhere in the app, asks for it. */
@Directive({ selector: '[swipeToScan]' })
export class SwipeToScan {
  private readonly nfc = inject(NFCService);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);

  constructor() {
    if (!inject(Platform).isIOS) return;
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const stop = onSwipe(element, (direction) => {
      if (direction === 'left') void this.scan();
    });
    inject(DestroyRef).onDestroy(stop);
  }

  private async scan(): Promise<void> {
    if (this.states.is(State.COUNTER)) {
      this.toasts.showShortToast('NFC_SCANNING_LOCKED');
      return;
    }
    this.vibration.short();
    // Without an answer the user has felt the swipe, and there is nothing more to tell.
    const enabled = await this.nfc.isEnabled().catch(() => false);
    if (!enabled) return;
    this.toasts.showShortToast('NFC_ACTIVATED_BY_LEFT_SWIPE', { position: this.toasts.POSITION.TOP });
    this.nfc.startSession();
  }
}
