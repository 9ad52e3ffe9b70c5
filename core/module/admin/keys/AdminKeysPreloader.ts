import { Injectable, inject } from '@angular/core';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import type { KeyTree } from 'core/module/scannable/key/KeyRecord';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface AdminKeysParams {
  keys?: KeyTree | null;
}

/** Asks for all keys of the branch. */
@Injectable({ providedIn: 'root' })
export class AdminKeysPreloader extends ControllerPreloader<AdminKeysParams> {
  private readonly dao = inject(KeyDAO);

  protected override async forward(canceller: Promise<void>, params: AdminKeysParams): Promise<unknown> {
    params.keys = undefined;
    return (params.keys = await this.dao.getKeyTree(true, canceller));
  }

  /** They are on the phone already, with the tags that were changed meanwhile. */
  protected override async back(canceller: Promise<void>, params: AdminKeysParams): Promise<void> {
    params.keys ??= await this.dao.getKeyTree(false, canceller).catch(() => undefined); // the screen asks again
  }
}
