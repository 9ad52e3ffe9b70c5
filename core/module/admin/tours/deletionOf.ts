/*
 * Builds the settings of a popup with the given question as its title, a delete button and a
 * cancel button; showing it and acting on the answer are left to the caller.
 */
import type { PopupSettings } from 'core/utils/popup/PopupSettings';
import type { KeyOrText } from 'core/utils/translation/translate';

/** Asks before something is gone for everybody. */
export function deletionOf(question: KeyOrText): PopupSettings {
  return {
    titleI18n: question,
    okTextI18n: 'DELETE',
    okType: 'button-assertive',
    cancelTextI18n: 'ABORT_FORM',
  };
}
