/*
 * Backs a settings view that switches three kinds of sound on or off and sets the volume of the
 * phone. The switches go straight to the user's storage, while the volume belongs to the phone and
 * is read and set through VolumeControlPlugin. `beforeEnter` fills the fields; `changeVolume`
 * waits until the slider rests, then `applyVolume` sets the volume and plays a sample.
 * `appliedVolume` holds what was last read or sent, so that a value equal to it sets nothing off.
 */
import { Component, inject } from '@angular/core';
import { FormsModule } from '@angular/forms';
import { IonContent } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { SoundSettingsUserStorage } from 'core/module/settings/SoundSettingsUserStorage';
import { AudioService } from 'core/utils/audio/AudioService';
import { VolumeControlPlugin } from 'core/utils/audio/VolumeControlPlugin';
import { NumberStepper } from 'core/utils/forms/number/NumberStepper';
import { NFCService } from 'core/utils/nfc/NFCService';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The user may still be moving the slider. */
const APPLIED_AFTER_MS = 900;
const SAMPLE_AFTER_MS = 100;
const STEP = 10;

/** Which scans and jobs this user hears, and how loud the phone is. */
@Component({
  selector: 'sound-settings-view',
  imports: [FormsModule, HeaderTitleElement, IonContent, NumberStepper, TranslatePipe],
  templateUrl: './SoundSettingsView.html',
})
export class SoundSettingsController {
  readonly step = STEP;
  scan = true;
  geofence = true;
  job = true;
  /** In percent. */
  volume = 50;
  private readonly audio = inject(AudioService);
  private readonly control = inject(VolumeControlPlugin);
  private readonly nfc = inject(NFCService);
  private readonly storage = inject(SoundSettingsUserStorage);
  private readonly time = inject(Time);
  private appliedVolume = this.volume;
  private pending?: ReturnType<typeof setTimeout>;

  beforeEnter(): void {
    this.scan = this.storage.isScanSoundEnabled();
    this.geofence = this.storage.isGeoFenceSoundEnabled();
    this.job = this.storage.isJobSoundEnabled();
    void this.readVolume();
  }

  saveScan(isOn: boolean): void {
    this.storage.setScanSoundEnabled(isOn);
    this.nfc.restart(); // the reader makes the sound itself
  }

  saveGeofence = (isOn: boolean) => this.storage.setGeoFenceSoundEnabled(isOn);
  saveJob = (isOn: boolean) => this.storage.setJobSoundEnabled(isOn);

  changeVolume(volume: number): void {
    this.volume = volume;
    // The waiting value is dropped first: going from 50 over 60 to 70 within 900 ms sends only 70,
    // and coming back to 50 sends nothing.
    clearTimeout(this.pending);
    if (volume !== this.appliedVolume) this.pending = setTimeout(() => void this.applyVolume(volume), APPLIED_AFTER_MS);
  }

  private async readVolume(): Promise<void> {
    // Kept to notice whether the slider moves while the phone is asked: then the user's value
    // stays, and only `appliedVolume` takes what was read.
    const shown = this.volume;
    const volume = await this.control.getVolume().catch(() => shown); // a desktop browser has none
    // Brought to the steps of the slider: 47 becomes 50, 44 becomes 40.
    this.appliedVolume = Math.round(volume / STEP) * STEP;
    if (this.volume === shown) this.volume = this.appliedVolume;
  }

  private async applyVolume(volume: number): Promise<void> {
    // Noted before the wait, so that a change made meanwhile is compared with the value being set
    // and not with the one before.
    this.appliedVolume = volume;
    await this.control.setVolume(volume).catch(() => undefined); // logged there; the sample tells how loud it is
    await this.time.delay(SAMPLE_AFTER_MS);
    void this.audio.play(this.audio.SOUNDS.BEEP);
  }
}
