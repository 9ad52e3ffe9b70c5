import { Injectable } from '@angular/core';
import type { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** The beacons of the user's sites. */
@Injectable({ providedIn: 'root' })
export class BeaconSessionStorage extends SessionManager<Beacon[]> {
  constructor() {
    super('beacons');
  }
}
