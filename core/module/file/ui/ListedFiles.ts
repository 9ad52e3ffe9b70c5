import { Directive, Input, OnChanges, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import {
  documentOutline,
  documentTextOutline,
  easelOutline,
  gridOutline,
  imageOutline,
  musicalNotesOutline,
  readerOutline,
  textOutline,
  videocamOutline,
} from 'ionicons/icons';
import type { File } from 'core/module/file/File';
import { FileDAO } from 'core/module/file/FileDAO';
import { FileOpenerPlugin } from 'core/utils/files/FileOpenerPlugin';
import { optionalOrderBy } from 'core/utils/filters/OptionalOrderByPipe';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { Screens } from 'core/utils/navigation/Screens';
import { VibrationService } from 'core/utils/phone/VibrationService';

addIcons({
  documentOutline,
  documentTextOutline,
  easelOutline,
  gridOutline,
  imageOutline,
  musicalNotesOutline,
  readerOutline,
  textOutline,
  videocamOutline,
});

const ICONS: Readonly<Record<string, string>> = {
  pdf: 'reader-outline',
  word: 'document-text-outline',
  excel: 'grid-outline',
  powerpoint: 'easel-outline',
  'doc-text': 'text-outline',
  image: 'image-outline',
  audio: 'musical-notes-outline',
  video: 'videocam-outline',
};

/** Base of the lists of files. It knows which of them are on the phone. */
@Directive()
export abstract class ListedFiles implements OnChanges {
  /** Each load brings a new list. */
  @Input() entries?: File[] | null;
  search = '';
  protected readonly animation = inject(AnimationService);
  protected readonly files = inject(FileDAO);
  protected readonly vibration = inject(VibrationService);
  private readonly dialog = inject(ModalHandle, { optional: true });
  private readonly opener = inject(FileOpenerPlugin);
  private readonly screens = inject(Screens);

  /** Those with the searched text in their name, from A to Z. */
  get shown(): readonly File[] {
    return optionalOrderBy(searchFilter(this.entries ?? [], this.search, ['name']), 'name');
  }

  ngOnChanges(): void {
    void this.files.checkFilesCacheStatus(this.entries);
  }

  /** What takes long to load must not come over whatever is done by then, nor to the next user. */
  protected async open(load: () => Promise<string | undefined>): Promise<void> {
    const visit = this.screens.params;
    const path = await load();
    const isShown = this.dialog ? !this.dialog.isClosing : this.screens.params === visit;
    if (path && isShown) await this.opener.open(path).catch(() => undefined); // the user has been told
  }

  iconOf({ type = '' }: File): string {
    return ICONS[type] ?? 'document-outline';
  }
}
