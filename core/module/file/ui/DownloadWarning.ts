import { Injectable, inject } from '@angular/core';
import type { File } from 'core/module/file/File';
import { fileSize } from 'core/utils/filters/FileSizePipe';
import { PopupService } from 'core/utils/popup/PopupService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

const MIN_NO_WIFI_WARN_SIZE = 5 * 1000 * 1000;

/** Who pays for his data decides himself about large files. */
@Injectable({ providedIn: 'root' })
export class DownloadWarning {
  private readonly popups = inject(PopupService);
  private readonly status = inject(HardwareStatus);

  /** Whether the file may be loaded now. One that is on the phone always may. */
  async mayLoad({ inCache, file_size = 0 }: File): Promise<boolean> {
    if (inCache || file_size < MIN_NO_WIFI_WARN_SIZE || this.status.connection.type === 'wifi') return true;
    return this.popups.confirm({
      titleI18n: 'WARNING',
      templateI18nParam: ['FILE_TOO_BIG_WITHOUT_WIFI', { filesize: fileSize(file_size) }],
    });
  }
}
