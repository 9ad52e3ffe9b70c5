/*
 * Gives each loaded sound its own Audio element, so that playbacks can overlap, and turns the
 * element's events into one promise.
 */
import { Injectable } from '@angular/core';
import { AudioAdapter, Media } from 'core/utils/audio/AudioAdapter';
import { Sound } from 'core/utils/audio/Sound';

/** The page's own player, where the phone has none. */
@Injectable({ providedIn: 'root' })
export class HTML5Audio implements AudioAdapter {
  isInstalled(): boolean {
    return true;
  }

  load(sound: Sound): Media {
    const audio = new Audio(sound.path);
    let fail: (reason: unknown) => void;
    const ended = new Promise<void>((resolve, reject) => {
      fail = reject;
      audio.addEventListener('ended', () => resolve());
      audio.addEventListener('error', () => reject(audio.error));
    });
    return {
      ended,
      play: () => {
        audio.currentTime = 0;
        // A browser may refuse to play, for instance before the user has touched the page; this
        // rejects `ended` unless it has settled already.
        audio.play().catch(fail);
      },
      release: () => audio.pause(),
    };
  }
}
