import { override } from 'core/utils/helpers/lists';
import type { Model } from 'core/utils/model/Model';
import { optionalService, service } from 'core/utils/service';
import { isFull } from 'core/utils/storage/isFull';
import { removeAt, setAt, valueAt } from 'core/utils/storage/paths';
import { isMistake } from 'core/utils/storage/session/isMistake';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import { FULL_STORAGE } from 'core/utils/tokens/FULL_STORAGE';
import { HOOKS } from 'core/utils/tokens/HOOKS';
import { LOG } from 'core/utils/tokens/LOG';
import { SESSION } from 'core/utils/tokens/SESSION';
import { SESSION_SERIALIZER } from 'core/utils/tokens/SESSION_SERIALIZER';

/** Where a slice is persisted. */
export interface SliceStore {
  save(slice: string, value: unknown): Promise<void>;
  update(slice: string, path: string, value: unknown): Promise<void>;
  updateModel(slice: string, model: Pick<Model, '$s'>, shallow?: boolean): Promise<void>;
  unset(slice: string): Promise<void>;
}

/**
 * A slice of the session: a part of the user's working state under a name of its own. What is written is in memory at
 * once, and on the phone when the promise resolves. A phone without room for it gets it later, and its user is told.
 *
 *     class ZoneSessionStorage extends SessionManager<Zone> {
 *       constructor() {
 *         super('zone');
 *       }
 *     }
 *
 * A path leads to a value inside the slice: `_cases.tourcase`, `tours[2]`.
 */
export abstract class SessionManager<T = unknown> {
  /** The name stands in the stored rows and never changes. */
  protected constructor(private readonly name: string) {}

  get<V = T>(path?: string): V | undefined {
    return valueAt(this.pool(), this.getPath(path)) as V | undefined;
  }

  /** A held list keeps its identity and is filled anew: whoever shows it sees the new entries. */
  async set(value: unknown, path?: string): Promise<void> {
    const place = this.getPath(path);
    setAt(this.pool(), place, overrideArray(valueAt(this.pool(), place), value));
    await this.persist((store) => store.save(this.name, this.get()));
  }

  /** Persists what has changed at the path. Models that are stored already are left out: `updateModel` is for them. */
  async update(path: string): Promise<void> {
    if (!path || this.isEmpty()) return;
    await this.persist((store) => store.update(this.name, path, this.get()));
  }

  /** Persists one model of the slice; `shallow` leaves out its lists and records of other models. */
  async updateModel(model: Pick<Model, '$s'>, shallow?: boolean): Promise<void> {
    if (!model || this.isEmpty()) return;
    await this.persist((store) => store.updateModel(this.name, model, shallow));
  }

  async unset(path?: string): Promise<void> {
    removeAt(this.pool(), this.getPath(path));
    if (path) await this.update(path);
    else if (this.isPersistent()) {
      this.broadcastChange();
      await this.tryTo(() => this.store().unset(this.name));
    }
  }

  protected store(): SliceStore {
    return service(SESSION_SERIALIZER);
  }

  protected isPersistent(): boolean {
    return service(CONFIG).stage.session.persist && service(SESSION).canPersist;
  }

  private async persist(write: (store: SliceStore) => Promise<void>): Promise<void> {
    if (!this.isPersistent()) return;
    this.broadcastChange();
    await this.tryTo(() => write(this.store()));
    // A developer may have switched it off meanwhile.
    if (!service(CONFIG).stage.session.persist) await service(SESSION_SERIALIZER).unset();
  }

  /** Memory has it in any case, and the next write brings what is missing on the phone. */
  private async tryTo(write: () => Promise<void>): Promise<void> {
    try {
      await write();
    } catch (error) {
      if (isMistake(error)) throw error;
      service(LOG).warn(`Slice ${this.name} not stored`, error);
      if (isFull(error)) optionalService(FULL_STORAGE)?.tellUser();
    }
  }

  private broadcastChange(): void {
    const hooks = service(HOOKS);
    hooks.execute(hooks.HOOK.SESSION_CHANGED);
  }

  private isEmpty(): boolean {
    return (this.get() ?? null) === null;
  }

  private pool(): object {
    return service(SESSION).get();
  }

  private getPath(path?: string): string {
    if (!this.name) throw new Error('No namespace given!');
    return path ? `${this.name}.${path}` : this.name;
  }
}

function overrideArray(held: unknown, value: unknown): unknown {
  return Array.isArray(held) && Array.isArray(value) ? override(held, value) : value;
}
