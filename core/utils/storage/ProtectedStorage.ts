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
/** Some phones never answer, and nobody may wait for them for good. */
const ANSWER_LIMIT_MS = 3000;

/**
 * Keeps secrets where the phone protects them. A phone without such a place (a desktop browser, or one without a screen
 * lock) keeps them in memory only. So writing never fails for the caller, and no error is logged with a secret in it.
 */
@Injectable({ providedIn: 'root' })
export class ProtectedStorage extends PluginManager<SecureStorageFacility> {
  private readonly platform = inject(Platform);
  private readonly memory = new Map<string, string | undefined>();
  /** By key, the write that has not begun yet: it will take the newest value. */
  private readonly waiting = new Map<string, Promise<boolean>>();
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
      const kept = await this.question<string>((store, ok, err) => store.get(ok, err, key));
      // Written meanwhile: newer than what the phone had.
      if (!this.memory.has(key)) this.memory.set(key, kept);
    }
    return this.memory.get(key);
  }

  /** Gives whether the phone has confirmed that it holds the newest value now, and no older one. */
  async write(key: string, value: string): Promise<boolean> {
    if (this.memory.get(key) === value) return false;
    this.memory.set(key, value);
    return this.keep(key);
  }

  /** Gives whether the phone has confirmed it, as with `write`. */
  async remove(key: string): Promise<boolean> {
    this.memory.set(key, undefined);
    return this.keep(key);
  }

  private keep(key: string): Promise<boolean> {
    let waiting = this.waiting.get(key);
    if (!waiting) {
      this.writes = waiting = this.writes.then(() => this.hand(key));
      this.waiting.set(key, waiting);
    }
    return waiting;
  }

  private async hand(key: string): Promise<boolean> {
    this.waiting.delete(key);
    if (this.platform.isBrowser) return true; // it has no other place than the memory
    const value = this.memory.get(key);
    const isDone = await this.question<boolean>((store, ok, err) => {
      if (value === undefined) store.remove(() => ok(true), err, key);
      else store.set(() => ok(true), err, key, value);
    });
    if (value !== undefined) {
      // The token changes with every reply: once is enough, and without the phone's own words, which may quote it.
      if (!isDone && !this.isRefusing) optionalService(LOG)?.warn(`Protected storage does not keep ${key}`);
      this.isRefusing = !isDone;
    }
    return !!isDone && this.memory.get(key) === value;
  }

  /** Without an answer, or with a failure (also how the phone says that it has no such secret), there is nothing. */
  private question<T>(put: (store: SecretStore, ok: Success<T>, err: Failure) => void): Promise<T | undefined> {
    const ask = (ok: Success<T>, err: Failure) =>
      void this.open()
        .then((store) => put(store, ok, err))
        .catch(err);
    return answerWithin(ANSWER_LIMIT_MS, ask).catch(() => undefined);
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
