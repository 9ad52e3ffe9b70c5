import { Injectable } from '@angular/core';
import type { Case } from 'core/module/cases/Case';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** `created` is when the server was last asked, in ms since 1970; a restored list does not have it. */
export type CaseList = Case[] & { created?: number };

@Injectable({ providedIn: 'root' })
export class CaseSessionStorage extends SessionManager<CaseList> {
  constructor() {
    super('cases');
  }
}
