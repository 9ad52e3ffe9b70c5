/*
 * Puts the user's list of files into the params that the files screen reads.
 */
import { Injectable, inject } from '@angular/core';
import type { File } from 'core/module/file/File';
import { FileDAO } from 'core/module/file/FileDAO';
import { orCancelled } from 'core/utils/loading/orCancelled';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface FilesParams {
  files?: File[] | null;
}

/** Brings the screen the user's own files. */
@Injectable({ providedIn: 'root' })
export class FilesPreloader extends ControllerPreloader<FilesParams> {
  private readonly files = inject(FileDAO);

  protected override async forward(canceller: Promise<void>, params: FilesParams): Promise<void> {
    // Emptied first, so a load that fails or is cancelled does not leave an earlier list behind.
    params.files = undefined;
    params.files = await orCancelled(this.files.listForUser(canceller), canceller);
  }
}
