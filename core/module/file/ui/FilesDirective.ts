/*
 * Lets the user open, keep or remove a file of a list through a menu. Opening and keeping first
 * ask whether the file may be loaded now, then go to the DAO together with the memo, if there is
 * one. The result is noted on the File object itself, which the list and the menu read.
 */
import { Component, Input, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cloudDoneOutline, folderOpenOutline } from 'ionicons/icons';
import type { File } from 'core/module/file/File';
import type { MemoOfFiles } from 'core/module/file/FileProxy';
import { DownloadWarning } from 'core/module/file/ui/DownloadWarning';
import { FileOptions } from 'core/module/file/ui/FileOptions';
import { ListedFiles } from 'core/module/file/ui/ListedFiles';
import { FoldCard } from 'core/utils/cards/FoldCard';
import { FileSizePipe } from 'core/utils/filters/FileSizePipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { PopoverService } from 'core/utils/popover/PopoverService';
import { SearchField } from 'core/utils/search/SearchField';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cloudDoneOutline, folderOpenOutline });

/** Files to open, and to keep for the time without a connection: `<files [entries]="memo.files" [parent]="memo" />`. */
@Component({
  selector: 'files',
  imports: [EmptyList, FileSizePipe, FoldCard, IonIcon, LongList, SearchField, TranslatePipe],
  templateUrl: './FilesDirective.html',
  styles: `
    :host {
      display: contents;
    }

    .balanced {
      color: var(--tone);
      vertical-align: -2px;
    }
  `,
})
export class FilesDirective extends ListedFiles {
  /** The memo that the files belong to, if any. */
  @Input() parent?: MemoOfFiles;
  private readonly popovers = inject(PopoverService);
  private readonly warning = inject(DownloadWarning);

  openPopover(event: Event, file: File): void {
    const fields = {
      isInCache: file.inCache,
      // Arrow functions, because the menu calls them without a receiver.
      open: () => this.showFile(file),
      keep: () => this.cacheFile(file),
      remove: () => this.removeFile(file),
    };
    this.popovers.open(event, { component: FileOptions, fields });
  }

  async showFile(file: File): Promise<void> {
    this.vibration.vibrate();
    // Asked before the loading display starts, so a refusal leaves nothing to stop.
    if (!(await this.warning.mayLoad(file))) return;
    this.animation.startLoading();
    try {
      // The display ends as soon as the path is there or has failed, before the file is opened. A
      // failure of the opener is swallowed in open, so what is caught below comes from loading.
      await this.open(() => this.files.getPath(file, this.parent).finally(() => this.animation.stopLoading()));
    } catch (failure) {
      this.files.tellFailure(failure);
    }
  }

  async cacheFile(file: File): Promise<void> {
    // Without Wi-Fi a file of 6,000,000 bytes needs consent, one of 4,000,000 does not.
    if (await this.warning.mayLoad(file)) await this.files.cacheFile(file, this.parent);
  }

  /**
   * The broker sets inCache to false before it deletes, so after a failed removal the check has to
   * look at the disk again.
   */
  async removeFile(file: File): Promise<void> {
    this.vibration.vibrate();
    // Whatever has become of the copy, the list shows it.
    await this.files.removeFileFromCache(file).catch(() => this.files.checkFilesCacheStatus([file]));
  }
}
