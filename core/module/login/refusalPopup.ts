import type { HTTPReject } from 'core/utils/http/HTTPReject';
import type { PopupSettings } from 'core/utils/popup/PopupSettings';
import * as _ from 'core/utils/_';
import { escapeHtml, translate } from 'core/utils/translation/translate';

/** What to tell a user whom the server does not let in; nothing for any other failure. */
export function refusalPopup({ stack, data }: HTTPReject, tagId = ''): PopupSettings | undefined {
  switch (stack) {
    case 'IDENTITY_CARD_INVALID':
      // As a ready text: keys are logged with what fills them, and the id of a card opens the app.
      return { titleI18n: 'SIGN_IN', template: translate('ID_CARD_NOT_REGISTERED', { tagId: escapeHtml(tagId) }) };
    case 'INVALID_CREDENTIALS':
      return { titleI18n: 'SIGN_IN', templateI18n: 'IN_CORRECT_LOGIN' };
    case 'MISSING_PERMISSIONS':
      return { titleI18n: 'LOGIN_FAILED', templateI18n: 'MISSING_PERMISSIONS' };
    case 'NOT_ALLOWED':
      if (_.get(data, 'error.additional') !== 'no group assignments') return undefined;
      return { titleI18n: 'NO_ASSIGNMENTS', templateI18n: 'NO_ASSIGNMENTS_INFO' };
    default:
      return undefined;
  }
}
