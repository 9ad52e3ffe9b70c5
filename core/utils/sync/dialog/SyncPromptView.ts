import { Progress } from 'core/utils/model/Progress';
import { KeyOrText } from 'core/utils/translation/translate';

/** What the prompt at the logout shows. */
export class SyncPromptView {
  progress = new Progress();
  allDone = false;

  constructor(
    /** The wait cannot be skipped. */
    readonly forceUserToSync: boolean,
    readonly text: KeyOrText,
  ) {}
}
