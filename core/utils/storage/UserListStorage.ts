import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';

/** A list of one user, in the order in which its entries were added. */
export abstract class UserListStorage<T extends object> extends LocalStorageUser<T[]> {
  protected constructor(name: string, userId: number) {
    super(name, userId);
  }

  /** Without what cannot be read any more: nobody's work may stop at it. */
  entries(): T[] {
    const entries: unknown = this.get();
    return Array.isArray(entries) ? (entries as T[]).filter((entry) => !!entry) : [];
  }

  add(entry: T): void {
    this.set([...this.entries(), entry]);
  }
}
