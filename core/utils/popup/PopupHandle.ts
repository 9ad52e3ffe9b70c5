import { KeyOrText, translate } from 'core/utils/translation/translate';
import { TranslatedSettings } from 'core/utils/translation/translateSettings';
import { PopupButton, PopupResult, PopupSettings } from 'core/utils/popup/PopupSettings';

const DOTS_MS = 500;
const MOST_DOTS = 3;

/** An open popup. Its own component takes it with `inject(PopupHandle)`. */
export class PopupHandle<Params = unknown> {
  readonly p: Params;
  readonly buttons: PopupButton[];
  readonly result: Promise<PopupResult>;
  /** Runs at the end, before anybody learns of the result. */
  onClose?: () => void;
  /** The text on the only button while it is locked. */
  lockedText?: string;
  private settle!: (result: PopupResult) => void;
  private dots?: ReturnType<typeof setInterval>;
  private isClosed = false;

  constructor(
    readonly settings: TranslatedSettings<PopupSettings>,
    readonly priority: number,
  ) {
    this.p = settings.scopeParams as Params;
    this.buttons = buttonsOf(settings, this);
    this.result = new Promise((resolve) => (this.settle = resolve));
  }

  close(value?: unknown): void {
    this.isClosed = true;
    clearInterval(this.dots);
    this.onClose?.();
    this.settle({ confirmed: value });
  }

  tap(button: PopupButton, event: Event): void {
    const value = button.onTap?.(event);
    // The only button of its kind leaves the end to the caller.
    if (!this.settings.lockedButton) this.close(value);
  }

  unlockButton(): void {
    clearInterval(this.dots);
    this.lockedText = undefined;
  }

  lockButton(key: KeyOrText): void {
    if (this.isClosed) return; // Whoever locks it may have waited for the server.
    const text = translate(key);
    let dots = 0;
    clearInterval(this.dots);
    this.lockedText = text;
    this.dots = setInterval(() => {
      dots = (dots + 1) % (MOST_DOTS + 1);
      this.lockedText = text + '.'.repeat(dots);
    }, DOTS_MS);
  }
}

function buttonsOf(settings: TranslatedSettings<PopupSettings>, popup: PopupHandle): PopupButton[] {
  const { lockedButton, isConfirm, isAlert, okType } = settings;
  if (lockedButton) {
    const { nameI18n, disabledNameI18n, type, onClick } = lockedButton;
    const lock = () => popup.lockButton(disabledNameI18n);
    return [{ text: translate(nameI18n), type, onTap: (event) => onClick(lock, event) }];
  }
  const ok: PopupButton = { text: settings.okText ?? 'OK', type: okType ?? 'button-royal', onTap: () => true };
  const cancel: PopupButton = { text: settings.cancelText ?? translate('ABORT_FORM'), onTap: () => false };
  if (isConfirm) return [cancel, ok];
  return isAlert ? [ok] : (settings.buttons ?? []);
}
