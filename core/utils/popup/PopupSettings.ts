import { Type } from '@angular/core';
import { KeyOrText } from 'core/utils/translation/translate';
import { KeyWithParams } from 'core/utils/translation/translateSettings';

/** How loud a button is: "button-royal" the main action, "button-assertive" destroys something, "button-calm" is an alternative. */
export type ButtonType = 'button-royal' | 'button-assertive' | 'button-calm';

export interface PopupButton {
  /** May carry markup. */
  text: string;
  type?: ButtonType;
  /** What it returns becomes `confirmed`. */
  onTap?: (event: Event) => unknown;
}

/** The only button of a popup. It stays open until the caller closes it. */
export interface LockedButton {
  nameI18n: KeyOrText;
  /** Shown with moving dots while the button is locked. */
  disabledNameI18n: KeyOrText;
  type?: ButtonType;
  onClick: (lock: () => void, event: Event) => unknown;
}

/** Fields with `I18n` hold translation keys; the same fields without it are shown as they are. */
export interface PopupSettings {
  /** One OK button. */
  isAlert?: boolean;
  /** OK and cancel. */
  isConfirm?: boolean;
  title?: string;
  titleI18n?: KeyOrText;
  subTitle?: string;
  subTitleI18n?: KeyOrText;
  /** May carry markup: escape what comes from outside. */
  template?: string;
  templateI18n?: KeyOrText;
  templateI18nParam?: KeyWithParams;
  okText?: string;
  okTextI18n?: KeyOrText;
  okType?: ButtonType;
  cancelText?: string;
  cancelTextI18n?: KeyOrText;
  /** In place of OK and cancel. */
  buttons?: PopupButton[];
  /** A body of its own; takes the popup with `inject(PopupHandle)`. */
  component?: Type<unknown>;
  /** Handed to the component as `p`. */
  scopeParams?: unknown;
  cssClass?: string;
  priority?: number;
  closeWithBackButton?: boolean;
  /** Open popups of the same priority stay open under this one. */
  stackOnSamePriority?: boolean;
  /** Refused while a popup of the same priority is open. */
  ignoreNewOnSamePriority?: boolean;
  /** Resolve with the controls at once, not with the result at the end. */
  returnControls?: boolean;
  lockedButton?: LockedButton;
  /** Only its own button or its caller closes it, whatever ends around it: an alarm. */
  staysOpen?: boolean;
}

/** `confirmed` is empty when the popup was closed from outside. */
export interface PopupResult {
  confirmed?: unknown;
}

export interface PopupControls {
  result: Promise<PopupResult>;
  popup: { close(value?: unknown): void };
  /** The button can be tapped again. */
  enableButton(): void;
  /** Locks the button, with the key of the waiting text. */
  disableButton(key: KeyOrText): void;
}
