/*
 * Sets up a SessionManager for tour cases with a fixed name and adds nothing else to it.
 */
import { Injectable } from '@angular/core';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

@Injectable({ providedIn: 'root' })
export class UnfinishedTourCaseSessionStorage extends SessionManager<TourCase> {
  constructor() {
    super('unfinished_tourcase');
  }
}
