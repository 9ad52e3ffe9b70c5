import { Injectable } from '@angular/core';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** When the guard gave the sign of life that the time alarm counts from, in ms since 1970. */
@Injectable({ providedIn: 'root' })
export class LastSignSessionStorage extends SessionManager<{ at: number }> {
  constructor() {
    super('lastSign');
  }
}
