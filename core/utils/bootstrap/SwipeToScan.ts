import { DestroyRef, Directive, ElementRef, inject } from '@angular/core';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { NFCService } from 'core/utils/nfc/NFCService';
import { Platform } from 'core/utils/platform/Platform';
import { ToastService } from 'core/utils/toast/ToastService';
import { VibrationService } from 'core/utils/phone/VibrationService';

type Point = Pick<Touch, 'clientX' | 'clientY'>;

const LEAST_DISTANCE_PX = 80;
const LONGEST_MS = 600;

/** An iPhone reads tags only on demand: a swipe to the left, anywhere in the app, asks for it. */
@Directive({ selector: '[swipeToScan]' })
export class SwipeToScan {
  private readonly nfc = inject(NFCService);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);
  private start?: { point: Point; time: number };

  constructor() {
    if (!inject(Platform).isIOS) return;
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const onStart = ({ touches, timeStamp }: TouchEvent) => {
      this.start = touches.length === 1 ? { point: touches[0], time: timeStamp } : undefined;
    };
    const onEnd = ({ changedTouches, timeStamp }: TouchEvent) => {
      if (this.start && timeStamp - this.start.time < LONGEST_MS && isLeft(this.start.point, changedTouches[0])) {
        void this.scan();
      }
    };
    element.addEventListener('touchstart', onStart, { passive: true });
    element.addEventListener('touchend', onEnd, { passive: true });
    inject(DestroyRef).onDestroy(() => {
      element.removeEventListener('touchstart', onStart);
      element.removeEventListener('touchend', onEnd);
    });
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

function isLeft(from: Point, to: Point): boolean {
  const distance = from.clientX - to.clientX;
  return distance >= LEAST_DISTANCE_PX && distance > 2 * Math.abs(to.clientY - from.clientY);
}
