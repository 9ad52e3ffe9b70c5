import { Type } from '@angular/core';

export const ModalAnimation = { NONE: 'none', SLIDE_UP: 'slide-in-up' } as const;

export interface ModalOptions<Params = unknown, Result = unknown> {
  /** Takes the dialog with `inject(ModalHandle)`. */
  component: Type<unknown>;
  /** One dialog of a name is open at a time. */
  name: string;
  /** What the component finds as `p`. */
  scopeParams?: Params;
  /** A tap beside the panel closes the dialog; true unless switched off. */
  backdropClickToClose?: boolean;
  /** Only as high as what it holds; otherwise the dialog takes the whole screen. */
  fitContent?: boolean;
  animation?: (typeof ModalAnimation)[keyof typeof ModalAnimation];
  fnOnShow?: () => void;
  fnOnClose?: (result?: Result) => void;
  /** Stays open when a tag is scanned. */
  preventCloseOnScan?: boolean;
}
