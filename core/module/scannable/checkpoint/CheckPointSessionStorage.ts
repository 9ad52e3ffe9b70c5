/*
 * Narrows a checkpoint to its id, name and classifier and leaves the storing to the inherited
 * SessionManager, which is given the name 'checkpoint'.
 */
import { Injectable } from '@angular/core';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

export type LastScanned = Pick<CheckPoint, 'id' | 'name' | 'classifier'>;

/** The checkpoint that the user has scanned last. */
@Injectable({ providedIn: 'root' })
export class CheckPointSessionStorage extends SessionManager<LastScanned> {
  constructor() {
    super('checkpoint');
  }
}
