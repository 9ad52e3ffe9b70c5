/*
 * Names its open case 'incident' and leaves reading, storing and clearing it to the inherited
 * OpenCase.
 */
import { Injectable } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import { OpenCase } from 'core/module/zone/OpenCase';

/** The incident that is being written. */
@Injectable({ providedIn: 'root' })
export class IncidentSessionStorage extends OpenCase<Incident> {
  constructor() {
    super('incident');
  }
}
