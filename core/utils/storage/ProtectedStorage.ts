import { Injectable, inject } from '@angular/core';
import { NotFound } from 'core/utils/errors/$error';
import { Platform } from 'core/utils/platform/Platform';
import { answerWithin } from 'core/utils/plugin/answerWithin';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { optionalService } from 'core/utils/service';
import { LOG } from 'core/utils/tokens/LOG';

interface SecretStore {
  set(ok: Success, err: Failure, key: string, value: string): void;
  get(ok: Success<string>, err: Failure, key: string): void;
  remove(ok: Success, err: Failure, key: string): void;
}

interface SecureStorageFacility {
  new (ok: Success, err: Failure, service: string): SecretStore;
}

const SERVICE = 'quillmaren';
/** Some phones never answer, and no write may wait for them for good. */
const LONGEST_WRITE_MS = 3000;
/** Without its token a session is lost, and a slow phone has to open the store first. */
const LONGEST_READ_MS = 10_000;

/**
 * Keeps secrets where the phone protects them. A phone without such a place (a desktop browser, or one without a screen
 * lock) keeps them in memory only. So writing never fails for the caller, and no error is logged with a secret in it.
 */
@Injectable({ providedIn: 'root' })
export class ProtectedStorage extends PluginManager<SecureStorageFacility> {
  private readonly platform = inject(Platform);
  private readonly memory = new Map<string, string | undefined>();
  /** By key, the write that has not begun yet: it will take the newest value. */
  private readonly waiting = new Map<string, Promise<void>>();
  /** By key, who wants to know when the phone holds the newest value and no older one. */
  private readonly keptListeners = new Map<string, () => void>();
  /** By key, what confirms the latest change that the phone was given. A late answer may be about an older one. */
  private readonly latest = new Map<string, () => void>();
  private writes: Promise<unknown> = Promise.resolve();
  private isRefusing = false;
  private found?: Promise<void>;
  private opened?: Promise<SecretStore>;

  constructor() {
    super({ PLUGIN_PATH: 'cordova.plugins.SecureStorage', PLUGIN_NAME: 'ProtectedStorage' });
  }

  /** Nothing when there is no such secret, or when the phone does not answer in time. */
  async read(key: string): Promise<string | undefined> {
    if (!this.memory.has(key)) {
      const kept = await this.question<string>(LONGEST_READ_MS, (store, ok, err) => store.get(ok, err, key));
      // Written meanwhile: newer than what the phone had.
      if (!this.memory.has(key)) this.memory.set(key, kept);
    }
    return this.memory.get(key);
  }

  async write(key: string, value: string): Promise<void> {
    if (this.memory.get(key) === value) return;
    this.memory.set(key, value);
    await this.keep(key);
  }

  async remove(key: string): Promise<void> {
    this.memory.set(key, undefined);
    await this.keep(key);
  }

  /** Told of each write and removal that the phone confirms, however late, while nothing newer has come. */
  onKept(key: string, tell: () => void): void {
    this.keptListeners.set(key, tell);
  }

  private keep(key: string): Promise<void> {
    let waiting = this.waiting.get(key);
    if (!waiting) {
      this.writes = waiting = this.writes.then(() => this.hand(key));
      this.waiting.set(key, waiting);
    }
    return waiting;
  }

  private async hand(key: string): Promise<void> {
    this.waiting.delete(key);
    const value = this.memory.get(key);
    const confirm = () => {
      if (this.latest.get(key) === confirm && this.memory.get(key) === value) this.keptListeners.get(key)?.();
    };
    this.latest.set(key, confirm);
    if (this.platform.isBrowser) return confirm(); // it has no other place than the memory
    const isDone = await this.question<boolean>(LONGEST_WRITE_MS, (store, ok, err) => {
      const done = () => {
        ok(true);
        confirm();
      };
      if (value === undefined) store.remove(done, err, key);
      else store.set(done, err, key, value);
    });
    if (value !== undefined) {
      // The token changes with every reply: once is enough, and without the phone's own words, which may quote it.
      if (!isDone && !this.isRefusing) optionalService(LOG)?.warn(`Protected storage does not keep ${key}`);
      this.isRefusing = !isDone;
    }
  }

  /** Without an answer, or with a failure (also how the phone says that it has no such secret), there is nothing. */
  private question<T>(
    limitMs: number,
    put: (store: SecretStore, ok: Success<T>, err: Failure) => void,
  ): Promise<T | undefined> {
    const ask = (ok: Success<T>, err: Failure) =>
      void this.open()
        .then((store) => put(store, ok, err))
        .catch(err);
    return answerWithin(limitMs, ask).catch(() => undefined);
  }

  /** Tries again after a failure: the user may switch the screen lock on, and with it the protection. */
  private open(): Promise<SecretStore> {
    this.opened ??= this.openStore().catch((error: unknown) => {
      this.opened = undefined;
      throw error;
    });
    return this.opened;
  }

  private async openStore(): Promise<SecretStore> {
    if (this.platform.isBrowser) throw new NotFound();
    this.found ??= this.platform.ready().then(() => this.onLoad());
    await this.found;
    const Store = this.plugin!;
    return new Promise((resolve, reject) => {
      const store: SecretStore = new Store(() => resolve(store), reject, SERVICE);
    });
  }
}
