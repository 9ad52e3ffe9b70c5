import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { UserCanceledException } from 'core/utils/errors/$error';
import { AnyChoice, syncLists } from 'core/utils/forms/select/choices';
import { SelectDialog, SelectDialogParams } from 'core/utils/forms/select/SelectDialog';
import { Log } from 'core/utils/log/Log';
import { ModalService } from 'core/utils/modal/ModalService';
import { KeyOrText } from 'core/utils/translation/translate';

export interface SelectOptions {
  /** The order of the entries stays. */
  fixedOrder?: boolean;
  hideSearch?: boolean;
}

/** From this number of entries on, the dialog takes the whole screen. */
const MANY = 8;

/**
 * Lets the user choose from a list. The choice is written into the caller's entries, and only when the user confirms it.
 * What comes back are copies with the same identity: `_.findInstance(entries, chosen)` finds the caller's own.
 * Rejects with `UserCanceledException` when nothing was chosen.
 */
@Injectable({ providedIn: 'root' })
export class SelectServiceModal {
  private readonly log = inject(Log);
  private readonly modals = inject(ModalService);

  async showDialog(title: KeyOrText, entries: AnyChoice[], options?: SelectOptions): Promise<AnyChoice> {
    const [chosen] = await this.choose(title, entries, false, options);
    return chosen;
  }

  /** The list may be empty: the user has unchecked everything. */
  showMultipleChoiceDialog(title: KeyOrText, entries: AnyChoice[], options?: SelectOptions): Promise<AnyChoice[]> {
    return this.choose(title, entries, true, options);
  }

  private async choose(
    title: KeyOrText,
    entries: AnyChoice[],
    isMultiple: boolean,
    { fixedOrder = false, hideSearch = false }: SelectOptions = {},
  ): Promise<AnyChoice[]> {
    const copies = _.cloneDeep(entries);
    // To copy a thousand entries and open the dialog in one go would freeze a slow phone.
    if (entries.length >= MANY) await new Promise((resolve) => setTimeout(resolve));
    const selection = await this.modals
      .ask<SelectDialogParams, AnyChoice[]>({
        component: SelectDialog,
        name: 'SelectServiceModal',
        scopeParams: { title: title || 'MAKE_SELECTION', entries, copies, isMultiple, fixedOrder, hideSearch },
        backdropClickToClose: false,
        fitContent: entries.length < MANY,
      })
      .catch((error: unknown) => void this.log.error('Select dialog', error));
    if (!selection) throw new UserCanceledException();
    syncLists(copies, entries);
    return selection;
  }
}
