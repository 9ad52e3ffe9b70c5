import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { idCardOutline, megaphoneOutline, pricetagOutline, trashOutline } from 'ionicons/icons';
import { DebugPublicFunctions } from 'core/module/debug/console/DebugPublicFunctions';
import { debugObject } from 'core/module/debug/debugObject';
import { DebugStorage, RememberedTag } from 'core/module/debug/DebugStorage';
import * as _ from 'core/utils/_';
import type { StageValues } from 'core/utils/config/StageConfig';
import { Log } from 'core/utils/log/Log';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { ReloadService } from 'core/utils/ReloadService';
import { DBStorageCleaner } from 'core/utils/storage/database/adapter/DBStorageCleaner';
import { StorageCleaner } from 'core/utils/storage/StorageCleaner';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ idCardOutline, megaphoneOutline, pricetagOutline, trashOutline });

export interface DeveloperSettings {
  /** A copy to edit. */
  config: StageValues;
  tags: RememberedTag[];
}

const MUST_RELOAD = 'App muss neugeladen werden';

/** For developers and support staff. Its texts are theirs, and not translated. */
@Component({
  selector: 'debug-dialog',
  imports: [FormsModule, IonButton, IonContent, IonIcon, ModalHeader, TextTruncate, TranslatePipe],
  templateUrl: './DebugDialog.html',
})
export class DebugDialog {
  readonly modal = inject<ModalHandle<DeveloperSettings>>(ModalHandle);
  readonly config = this.modal.p.config;
  readonly user = this.config.dev!.mock!.user!;
  readonly tags = _.sortBy(this.modal.p.tags, ['name']);
  readonly tools = debugObject();
  private readonly databases = inject(DBStorageCleaner);
  private readonly functions = inject(DebugPublicFunctions);
  private readonly localStorage = inject(StorageCleaner);
  private readonly log = inject(Log);
  private readonly reloads = inject(ReloadService);
  private readonly storage = inject(DebugStorage);
  private readonly toasts = inject(ToastService);

  isAccessCard(tag: RememberedTag): boolean {
    return _.instanceOf(tag, 'AccessCard');
  }

  scan(tag: RememberedTag): void {
    this.modal.close();
    this.functions.scanTag(tag);
  }

  async save(): Promise<void> {
    const api = this.config.api?.trim();
    // Without its last slash, or empty, nobody could log in any more and come back here to mend it.
    this.config.api = api ? api.replace(/\/*$/, '/') : undefined;
    await this.storage.setConfig(this.config);
    this.reloads.reload(MUST_RELOAD);
  }

  async dropDatabases(): Promise<void> {
    try {
      await this.databases.clean();
    } catch (error) {
      this.log.error('Databases not deleted', error);
      this.toasts.showLongToast('UNEXPECTED_ERROR');
      return;
    }
    this.startAnew();
  }

  async clearLocalStorage(): Promise<void> {
    await this.localStorage.reset();
    this.startAnew();
  }

  private startAnew(): void {
    this.modal.close();
    this.reloads.reload(MUST_RELOAD);
  }
}
