import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { PopupService } from 'core/utils/popup/PopupService';
import { showPageToast } from 'core/utils/toast/showPageToast';
import { Toast } from 'core/utils/toast/Toast';
import { ToastPlugin } from 'core/utils/toast/ToastPlugin';
import { ToastPosition } from 'core/utils/toast/ToastPosition';
import { ANDROID_SHAPE, ToastStyle, ToastStyling } from 'core/utils/toast/ToastStyle';
import type { KeyOrText, TranslationParams } from 'core/utils/translation/translate';
import { TranslationService } from 'core/utils/translation/TranslationService';

export interface ToastOptions {
  i18nParam?: TranslationParams;
  style?: ToastStyling;
  position?: ToastPosition;
}

/** A little longer than Android shows its short and its long toasts, so that none covers the next. */
const SHORT_MS = 2100;
const LONG_MS = 3600;
const MOST_WAITING = 10;

/** Short messages that do not interrupt the user, one at a time. */
@Injectable({ providedIn: 'root' })
export class ToastService {
  readonly STYLE = ToastStyle;
  readonly POSITION = ToastPosition;
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly plugin = inject(ToastPlugin);
  private readonly popups = inject(PopupService);
  private readonly translation = inject(TranslationService);
  private readonly waiting: Toast[] = [];
  private isShowing = false;

  showShortToast(key: KeyOrText, options?: ToastOptions): void {
    void this.prepare(key, SHORT_MS, options);
  }

  /** For what was queued. On a full phone, as long as only the running app has it, the user is not told that it is done. */
  confirm(request: { isStored(): boolean }, key: KeyOrText): void {
    if (request.isStored()) this.showShortToast(key);
  }

  showLongToast(key: KeyOrText, options?: ToastOptions): void {
    void this.prepare(key, LONG_MS, options);
  }

  private async prepare(key: KeyOrText, duration: number, options: ToastOptions = {}): Promise<void> {
    const message = await this.translation.translate(key, options.i18nParam);
    const style = options.style && this.platform.isAndroid ? { ...options.style, ...ANDROID_SHAPE } : options.style;
    this.queue(new Toast({ message, duration, style, position: options.position ?? ToastPosition.CENTER }));
  }

  private queue(toast: Toast): void {
    if (this.waiting.length >= MOST_WAITING) return;
    if (!this.waiting.some(({ message }) => message === toast.message)) this.waiting.push(toast);
    this.showNext();
  }

  private showNext(): void {
    const toast = this.isShowing ? undefined : this.waiting.shift();
    if (!toast) return;
    this.isShowing = true;
    setTimeout(() => {
      this.isShowing = false;
      this.showNext();
    }, toast.duration);
    this.show(toast);
  }

  private show({ message, duration, position: wanted, offset, style }: Toast): void {
    // An open popup stands in the middle, with the text and the button that come next.
    const isHidden = wanted === ToastPosition.CENTER && this.popups.open.length > 0;
    const position = isHidden ? ToastPosition.BOTTOM : wanted;
    this.log.file.info(`Toast: "${message}"`);
    if (this.platform.isBrowser) {
      showPageToast(message, duration);
    } else {
      const length = duration === SHORT_MS ? 'short' : 'long';
      this.plugin
        .show({ message, duration: length, position, addPixelsY: offset, styling: style })
        .catch(() => undefined); // a toast about a toast would fail as well
    }
    this.hooks.execute(this.hooks.HOOK.TOAST, message);
  }
}
