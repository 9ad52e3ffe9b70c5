import { Component, Input, OnChanges, inject } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cloudUploadOutline } from 'ionicons/icons';
import type { File } from 'core/module/file/File';
import { FileDAO } from 'core/module/file/FileDAO';
import { fileIcon, shownFiles } from 'core/module/file/ui/shownFiles';
import { ConnectionFailedException, UserCanceledException } from 'core/utils/errors/$error';
import { FileOpenerPlugin } from 'core/utils/files/FileOpenerPlugin';
import { FileSizePipe } from 'core/utils/filters/FileSizePipe';
import { LongList } from 'core/utils/lists/LongList';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { SearchField } from 'core/utils/search/SearchField';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ cloudUploadOutline });

/** The attachments of a case, a job or an absence; a tap opens them: `<files2 [entries]="case.files" />`. */
@Component({
  selector: 'files2',
  imports: [FileSizePipe, IonIcon, LongList, SearchField, TranslatePipe],
  templateUrl: './FilesDirective2.html',
  styles: ':host { display: contents; }',
})
export class FilesDirective2 implements OnChanges {
  /** Nothing is shown until there is a list. */
  @Input() entries?: File[] | null;
  search = '';
  readonly iconOf = fileIcon;
  private readonly animation = inject(AnimationService);
  private readonly files = inject(FileDAO);
  private readonly locker = inject(AsyncActionLocker);
  private readonly opener = inject(FileOpenerPlugin);
  private readonly vibration = inject(VibrationService);

  get shown(): readonly File[] {
    return shownFiles(this.entries, this.search);
  }

  ngOnChanges(): void {
    void this.files.checkFilesCacheStatus(this.entries);
  }

  async openFile(file: File): Promise<void> {
    this.vibration.short();
    const options = { stopProgressOnSuccess: true, showToastOnLostConnection: true };
    try {
      const path = await this.locker.load((canceller) => this.load(file, canceller), options);
      if (path) await this.opener.open(path).catch(() => undefined); // the user has been told
    } catch (failure) {
      const isTold = failure instanceof UserCanceledException || failure instanceof ConnectionFailedException;
      if (!isTold) this.files.tellFailure(failure);
    }
  }

  /** The user may stop waiting; the download goes on. */
  private load(file: File, canceller: Promise<void>): Promise<string> {
    this.animation.changeSubtitle('DOWNLOADING_FILE');
    const abort = canceller.then(() => Promise.reject<string>(new UserCanceledException()));
    return Promise.race([this.files.getPath(file), abort]);
  }
}
