import { Injectable } from '@angular/core';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

interface LastSign {
  /** In ms since 1970. */
  at: number;
}

/** The sign of life that the time alarm counts from. */
@Injectable({ providedIn: 'root' })
export class LastSignSessionStorage extends SessionManager<LastSign> {
  constructor() {
    super('lastSign');
  }
}
