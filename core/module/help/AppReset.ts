import { Injectable, inject } from '@angular/core';
import { UnsentWork } from 'core/module/help/UnsentWork';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import { PopupService } from 'core/utils/popup/PopupService';
import { ReloadService } from 'core/utils/ReloadService';
import { DBStorageCleaner } from 'core/utils/storage/database/adapter/DBStorageCleaner';
import { StorageCleaner } from 'core/utils/storage/StorageCleaner';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';
import { Time } from 'core/utils/time/Time';
import { translate } from 'core/utils/translation/translate';
import { UpdateManager } from 'core/utils/update/UpdateManager';

/** A phone whose databases or files are stuck may never tell that they are gone. */
const LONGEST_REMOVAL_MS = 10_000;

/** Makes the app what it was when it was installed: the last resort of somebody who cannot work with it any more. */
@Injectable({ providedIn: 'root' })
export class AppReset {
  private readonly animation = inject(AnimationService);
  private readonly databases = inject(DBStorageCleaner);
  private readonly log = inject(Log);
  private readonly photos = inject(QueuedFiles);
  private readonly popups = inject(PopupService);
  private readonly records = inject(StorageCleaner);
  private readonly reloads = inject(ReloadService);
  private readonly time = inject(Time);
  private readonly unsent = inject(UnsentWork);
  private readonly updates = inject(UpdateManager);

  async ask(): Promise<void> {
    const texts = [translate('RESET_HINT')];
    if (await this.unsent.exists()) texts.unshift(translate('YOU_NEED_TO_SYNC'));
    const isConfirmed = await this.popups.confirm({
      titleI18n: 'WARNING',
      template: texts.join('<br><br>'),
      okType: 'button-assertive',
    });
    if (!isConfirmed) return;
    this.updates.pause(); // one that began now would store its set of scripts
    await this.reloads.reloadAfter(() => this.removeEverything());
  }

  /** What cannot be removed keeps nothing else. */
  private async removeEverything(): Promise<void> {
    this.animation.startTransition(); // the login screen is shown, and nobody may log in there now
    try {
      const removal = Promise.all([this.databases.clean(), this.photos.clear()]);
      await Promise.race([removal, this.time.delay(LONGEST_REMOVAL_MS)]);
    } catch (error) {
      this.log.warn('Databases not deleted', error);
    }
    await this.records.reset();
  }
}
