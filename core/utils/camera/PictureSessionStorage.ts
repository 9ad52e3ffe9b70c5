import { Injectable } from '@angular/core';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** What the picture is for that is being taken right now. Android may end the app while the camera is open. */
@Injectable({ providedIn: 'root' })
export class PictureSessionStorage extends SessionManager {
  constructor() {
    super('picture');
  }
}
