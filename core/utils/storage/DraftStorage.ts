import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';

/** What a user was writing when his session ended. It waits for him where he wrote it, and for nobody else. */
export abstract class DraftStorage<T extends object> extends LocalStorageUser<T & { keptAt: number }> {
  /** A shift. Whatever is older would turn up in the middle of something else. */
  protected freshMs(_draft: T): number {
    return 12 * 60 * 60 * 1000;
  }

  protected store(draft: T, keptAt = Date.now()): void {
    this.set({ ...draft, keptAt });
  }

  /** Once, and only at its place. */
  protected fetch(isItsPlace: (draft: T) => boolean): T | undefined {
    const draft = this.read();
    if (!draft || !isItsPlace(draft)) return undefined;
    this.unset();
    return draft;
  }

  protected read(): (T & { keptAt: number }) | undefined {
    const draft = this.get();
    return draft && Date.now() - draft.keptAt <= this.freshMs(draft) ? draft : undefined;
  }
}
