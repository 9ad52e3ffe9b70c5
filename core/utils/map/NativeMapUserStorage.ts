import { Injectable } from '@angular/core';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** Whether the user wants to see the satellite's view. */
@Injectable({ providedIn: 'root' })
export class NativeMapUserStorage extends SessionManager<boolean> {
  constructor() {
    super('map');
  }
}
