import { Sound } from 'core/utils/audio/Sound';

/** One loaded sound. */
export interface Media {
  /** From the beginning, also while it still plays. */
  play(): void;
  /** Ends it and frees what it holds. */
  release(): void;
  /** Resolves when a playback has reached its end, and rejects when the sound cannot be played. */
  readonly ended: Promise<void>;
}

export interface AudioAdapter {
  isInstalled(): boolean;
  load(sound: Sound): Media;
}
