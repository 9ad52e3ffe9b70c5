import { InjectionToken } from '@angular/core';
import type { SessionPool } from 'core/utils/storage/session/Session';

/** Keeps for its user what he was writing in a session that is not restored: plain records, and when they last changed. */
export const OPEN_WORK = new InjectionToken<{ keep(session: SessionPool, changedAt: number): void }>('open work');
