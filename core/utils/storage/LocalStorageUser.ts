import { service } from 'core/utils/service';
import { LocalStorage } from 'core/utils/storage/LocalStorage';
import { CURRENT_USER } from 'core/utils/tokens/CURRENT_USER';

/** A record of one user: the given one, else whoever is logged in at the moment of each operation. */
export abstract class LocalStorageUser<T = unknown> extends LocalStorage<T> {
  protected constructor(
    private readonly name: string,
    private readonly userId?: number,
  ) {
    super();
  }

  protected recordName(): string | undefined {
    const id = this.userId ?? service(CURRENT_USER).getCurrent()?.id;
    return id === undefined ? undefined : `user_${id}_${this.name}`;
  }
}
