import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { BackButtonService } from 'core/utils/BackButtonService';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { PopupControls, PopupResult, PopupSettings } from 'core/utils/popup/PopupSettings';
import { translateSettings } from 'core/utils/translation/translateSettings';

const PRIORITY = { HIGH: 50, MEDIUM_HIGH: 40, MEDIUM: 30, LOW_MEDIUM: 20, LOW: 10 } as const;

const REFUSED = 'Can not show popup, there is a popup with higher priority!';

/** Small questions and messages in the middle of the screen. The more important one closes all others: an alarm wins. */
@Injectable({ providedIn: 'root' })
export class PopupService {
  readonly PRIORITY = PRIORITY;
  /** In the order in which they were opened; the last one is on top. */
  readonly open: PopupHandle[] = [];
  private readonly backButton = inject(BackButtonService);
  private readonly log = inject(Log);

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.RESET_APP, () => this.closeAll());
  }

  /** Resolves when the popup has closed; with nothing when a more important one is open, which is not a yes. */
  create(
    settings: PopupSettings & ({ returnControls: true } | { lockedButton: object }),
  ): Promise<PopupControls | undefined>;
  create(settings: PopupSettings): Promise<PopupResult | undefined>;
  async create(settings: PopupSettings): Promise<PopupControls | PopupResult | undefined> {
    const { priority = PRIORITY.LOW, lockedButton, returnControls } = settings;
    this.log.file.quiet('Popup', _.pick(settings, ['titleI18n', 'templateI18n', 'templateI18nParam']));
    if (!this.makeRoom(priority, settings)) {
      this.log.warn(REFUSED);
      return undefined;
    }
    const popup = new PopupHandle(translateSettings(settings), priority);
    this.show(popup);
    if (!lockedButton && !returnControls) return popup.result;
    return {
      result: popup.result,
      popup,
      disableButton: (key) => popup.lockButton(key),
      enableButton: () => popup.unlockButton(),
    };
  }

  /** Whether the user agrees: with "Yes", not "No", unless the question names other buttons. */
  async confirm(question: PopupSettings): Promise<boolean> {
    const texts = { okTextI18n: 'YES', cancelTextI18n: 'NO' } as const;
    const answer = await this.create({ ...texts, ...question, isConfirm: true });
    return !!answer?.confirmed;
  }

  /** Without a priority every popup. */
  closeAll(belowPriority = Infinity, closeEqual = false): void {
    for (const popup of [...this.open]) {
      if (popup.settings.staysOpen) continue;
      if (popup.priority < belowPriority || (closeEqual && popup.priority === belowPriority)) popup.close();
    }
  }

  private makeRoom(priority: number, { ignoreNewOnSamePriority, stackOnSamePriority }: PopupSettings): boolean {
    const isRefused = this.open.some(
      (popup) => popup.priority > priority || (ignoreNewOnSamePriority && popup.priority === priority),
    );
    if (!isRefused) this.closeAll(priority, !stackOnSamePriority);
    return !isRefused;
  }

  private show(popup: PopupHandle): void {
    // What lies behind a question must not move on while the question is open.
    const atBackButton = () => {
      if (popup.settings.closeWithBackButton) popup.close();
    };
    this.backButton.setTemporaryListener(atBackButton, 'popup');
    popup.onClose = () => {
      _.pull(this.open, [popup]);
      this.backButton.unSetTemporaryListener(atBackButton);
    };
    this.open.push(popup);
  }
}
