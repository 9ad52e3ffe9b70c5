import { setTimer } from 'phone/bridge/browser';
import { type Callback, answer, tell } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { webAddressOf } from 'phone/files/addresses';

interface Sound {
  /** As the app gave it. */
  src: string;
  isPlaying: boolean;
}

/** How long a sound lasts that this browser may not or cannot play aloud. */
const SILENT_MS = 500;

/** Media playback. Gives the list of all that was played. */
export function media(): Sound[] {
  const sounds: Sound[] = [];

  class Media {
    private readonly audio: HTMLAudioElement;
    private sound?: Sound;

    constructor(
      private readonly src: string,
      private readonly ok?: Callback<void>,
      private readonly err?: Callback,
    ) {
      this.audio = new Audio(webAddressOf(src));
      this.audio.onended = () => this.end();
    }

    play(): void {
      answer('Media.play', null, this.err, () => {
        this.end();
        const sound = { src: this.src, isPlaying: true };
        this.sound = sound;
        sounds.push(sound);
        this.audio.currentTime = 0;
        this.audio.play().catch(() => {
          // A browser plays nothing aloud before the first touch; a phone does.
          setTimer(() => this.sound === sound && this.end(), SILENT_MS);
        });
      });
    }

    stop(): void {
      answer('Media.stop', null, this.err, () => this.end());
    }

    release(): void {
      answer('Media.release', null, this.err, () => {
        this.audio.pause();
        if (this.sound) this.sound.isPlaying = false;
        this.sound = undefined;
      });
    }

    private end(): void {
      if (!this.sound?.isPlaying) return;
      this.audio.pause();
      this.sound.isPlaying = false;
      tell(this.ok, undefined);
    }
  }

  place('Media', Media);
  return sounds;
}
