import { Injectable, inject } from '@angular/core';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { Time } from 'core/utils/time/Time';

type Failed = (error: unknown) => void;

interface SecretStore {
  set(ok: () => void, err: Failed, key: string, value: string): void;
  get(ok: (value: string) => void, err: Failed, key: string): void;
  remove(ok: () => void, err: Failed, key: string): void;
}

interface SecureStorageFacility {
  new (ok: () => void, err: Failed, service: string): SecretStore;
}

const SERVICE = 'quillmaren';
const READ_LIMIT_MS = 3000;

/**
 * Keeps secrets where the phone protects them. A phone without such a place (a desktop browser, or one without a screen
 * lock) keeps them in memory only. So writing never fails for the caller, and no error is logged with a secret in it.
 */
@Injectable({ providedIn: 'root' })
export class ProtectedStorage extends PluginManager<SecureStorageFacility> {
  private readonly time = inject(Time);
  private readonly memory = new Map<string, string | undefined>();
  private opened?: Promise<SecretStore>;
  /** A newer write always wins: one follows the other. */
  private writes = Promise.resolve();

  constructor() {
    super({ PLUGIN_PATH: 'cordova.plugins.SecureStorage', PLUGIN_NAME: 'ProtectedStorage' });
  }

  /** Nothing when there is no such secret, or when the phone does not answer in time. */
  async read(key: string): Promise<string | undefined> {
    if (!this.memory.has(key)) {
      const found = await Promise.race([this.readFromPhone(key), this.time.delay(READ_LIMIT_MS)]);
      // Written meanwhile: newer than what the phone had.
      if (!this.memory.has(key) && found !== undefined) this.memory.set(key, found);
    }
    return this.memory.get(key);
  }

  write(key: string, value: string): Promise<void> {
    if (this.memory.get(key) === value) return this.writes;
    this.memory.set(key, value);
    return this.enqueue((store, ok, err) => store.set(ok, err, key, value));
  }

  remove(key: string): Promise<void> {
    this.memory.set(key, undefined);
    return this.enqueue((store, ok, err) => store.remove(ok, err, key));
  }

  private async readFromPhone(key: string): Promise<string | undefined> {
    try {
      const store = await this.open();
      return await new Promise<string>((resolve, reject) => store.get(resolve, reject, key));
    } catch {
      return undefined; // Also how the phone says that there is no such secret.
    }
  }

  private enqueue(write: (store: SecretStore, ok: () => void, err: Failed) => void): Promise<void> {
    this.writes = this.writes.then(async () => {
      try {
        const store = await this.open();
        await new Promise<void>((resolve, reject) => write(store, resolve, reject));
      } catch {
        // It stays in memory, and the user logs in again after the next start.
      }
    });
    return this.writes;
  }

  private open(): Promise<SecretStore> {
    this.opened ??= this.openStore().catch((error: unknown) => {
      this.opened = undefined;
      throw error;
    });
    return this.opened;
  }

  private async openStore(): Promise<SecretStore> {
    await this.onLoad();
    const Store = this.plugin!;
    return new Promise((resolve, reject) => {
      const store: SecretStore = new Store(() => resolve(store), reject, SERVICE);
    });
  }
}
