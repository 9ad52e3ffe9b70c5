/*
 * Keeps the list of shift cases in the session under the key 'shift', with reading and writing
 * inherited from SessionManager.
 */
import { Injectable } from '@angular/core';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

@Injectable({ providedIn: 'root' })
export class ShiftSessionStorage extends SessionManager<ShiftCase[]> {
  constructor() {
    super('shift');
  }
}
