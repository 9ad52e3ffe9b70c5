import { LocalStorage } from 'core/utils/storage/LocalStorage';

/** A record of the installation, whoever is logged in. */
export abstract class LocalStorageApp<T = unknown> extends LocalStorage<T> {
  protected constructor(private readonly name: string) {
    super();
  }

  protected recordName(): string {
    return this.name;
  }
}
