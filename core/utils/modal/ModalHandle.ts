import { Scroll } from 'core/utils/Scroll';

/** An open dialog, as its component sees it. */
export abstract class ModalHandle<Params = unknown, Result = unknown> {
  /** What the caller passed. */
  abstract readonly p: Params;
  abstract readonly Scroll: Scroll;
  /** Resolves when the dialog has closed. */
  abstract readonly result: Promise<Result | undefined>;
  abstract readonly isClosing: boolean;
  abstract close(result?: Result): void;
}
