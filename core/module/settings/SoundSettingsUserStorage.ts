/*
 * Remembers per user which sounds are switched off. The public functions are thin pairs over one
 * stored field each.
 */
import { Injectable } from '@angular/core';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';

interface SoundSettings {
  scan?: boolean;
  job?: boolean;
  geofence?: boolean;
}

/** Which scans a user wants to hear: all, unless he has switched one off. */
@Injectable({ providedIn: 'root' })
export class SoundSettingsUserStorage extends LocalStorageUser<SoundSettings> {
  constructor() {
    super('sound');
  }

  /**
   * Arrow functions keep their this, so they can be handed on as callbacks.
   */
  isScanSoundEnabled = () => this.isOn('scan');
  isGeoFenceSoundEnabled = () => this.isOn('geofence');
  isJobSoundEnabled = () => this.isOn('job');
  setScanSoundEnabled = (isOn: boolean) => this.set(isOn, 'scan');
  setGeoFenceSoundEnabled = (isOn: boolean) => this.set(isOn, 'geofence');
  setJobSoundEnabled = (isOn: boolean) => this.set(isOn, 'job');

  private isOn(sound: keyof SoundSettings): boolean {
    // Only a stored false silences a sound; a missing record or field gives undefined, which
    // counts as on.
    return this.get()?.[sound] !== false;
  }
}
