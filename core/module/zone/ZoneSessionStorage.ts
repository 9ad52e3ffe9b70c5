import { Injectable } from '@angular/core';
import type { Zone } from 'core/module/zone/Zone';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** The site that the user works on. */
@Injectable({ providedIn: 'root' })
export class ZoneSessionStorage extends SessionManager<Zone> {
  constructor() {
    super('zone');
  }
}
