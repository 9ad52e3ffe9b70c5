import { Component, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cloudUploadOutline } from 'ionicons/icons';
import type { File } from 'core/module/file/File';
import { ListedFiles } from 'core/module/file/ui/ListedFiles';
import { FileSizePipe } from 'core/utils/filters/FileSizePipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { isTold } from 'core/utils/loading/isTold';
import { orCancelled } from 'core/utils/loading/orCancelled';
import { SearchField } from 'core/utils/search/SearchField';

addIcons({ cloudUploadOutline });

/**
 * The attachments of a case, a job or an absence; a tap opens them: `<files2 [entries]="case.files" />`. Nothing is
 * shown until there is a list.
 */
@Component({
  selector: 'files2',
  imports: [EmptyList, FileSizePipe, IonIcon, LongList, SearchField],
  templateUrl: './FilesDirective2.html',
  styles: ':host { display: contents; }',
})
export class FilesDirective2 extends ListedFiles {
  private readonly locker = inject(AsyncActionLocker);

  async openFile(file: File): Promise<void> {
    this.vibration.short();
    const options = { stopProgressOnSuccess: true, showToastOnLostConnection: true };
    try {
      await this.open(() => this.locker.load((canceller) => this.load(file, canceller), options));
    } catch (failure) {
      if (!isTold(failure)) this.files.tellFailure(failure);
    }
  }

  /** The user may stop waiting; the download goes on. */
  private load(file: File, canceller: Promise<void>): Promise<string> {
    this.animation.changeSubtitle('DOWNLOADING_FILE');
    return orCancelled(this.files.getPath(file), canceller);
  }
}
