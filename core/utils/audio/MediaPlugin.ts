/*
 * Wraps the phone's Media class: each load creates a player for the sound's native path and turns
 * its two callbacks into one promise. AudioService uses it once the plugin has loaded, else the
 * page's player.
 */
import { Injectable } from '@angular/core';
import { AudioAdapter, Media } from 'core/utils/audio/AudioAdapter';
import { Sound } from 'core/utils/audio/Sound';
import { NotFound } from 'core/utils/errors/$error';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';

interface PhoneMedia {
  play(): void;
  stop(): void;
  release(): void;
}

type PhoneMediaClass = new (path: string, ended: Success, failure: Failure) => PhoneMedia;

/** The phone's player. */
@Injectable({ providedIn: 'root' })
export class MediaPlugin extends PluginManager<PhoneMediaClass> implements AudioAdapter {
  constructor() {
    super({ PLUGIN_PATH: 'Media', PLUGIN_NAME: 'MediaPlugin' });
  }

  load(sound: Sound): Media {
    const PhoneMedia = this.plugin;
    if (!PhoneMedia) throw new NotFound();
    let media!: PhoneMedia;
    // The executor runs at once, so `media` is set before `load` returns. In a loop only the first
    // end settles the promise.
    const ended = new Promise<void>((resolve, reject) => {
      media = new PhoneMedia(sound.nativePath, resolve, reject);
    });
    return {
      ended,
      play: () => media.play(),
      release: () => {
        media.stop();
        media.release();
      },
    };
  }
}
