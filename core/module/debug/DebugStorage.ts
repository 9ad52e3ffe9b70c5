import { Injectable } from '@angular/core';
import { imageStore } from 'core/module/debug/imageStore';
import type { Scannable } from 'core/module/scannable/Scannable';
import type { StageValues } from 'core/utils/config/StageConfig';
import type { Identified } from 'core/utils/helpers/models';
import { service } from 'core/utils/service';
import { LocalStorageApp } from 'core/utils/storage/LocalStorageApp';
import { ProtectedStorage } from 'core/utils/storage/ProtectedStorage';
import { serialisableCopy } from 'core/utils/storage/database/adapter/serialisableCopy';
import { removeAt, setAt } from 'core/utils/storage/paths';
import { CONFIG } from 'core/utils/tokens/CONFIG';
import type { DatabaseImages } from 'core/utils/tokens/DATABASE_IMAGES';

/** A tag that was scanned and can be scanned again without having it at hand. */
export type RememberedTag = Pick<Scannable, 'id' | 'name' | 'classifier'> & Partial<Identified>;

const PASSWORD = 'dev.mock.user.pass';
const REMEMBERED_TAGS = 20;

/** What developers keep on a device: their configuration, the last tags, and the databases of a desktop browser. */
@Injectable({ providedIn: 'root' })
export class DebugStorage extends LocalStorageApp implements DatabaseImages {
  constructor() {
    super('debug.params');
  }

  /** Without the password: that comes later, see `restorePassword`. */
  getConfig(): StageValues | undefined {
    return this.get<StageValues>('config');
  }

  /** As it was given to `setConfig`. */
  async getWholeConfig(): Promise<StageValues | undefined> {
    const config = this.getConfig();
    const password = config && (await service(ProtectedStorage).read(PASSWORD));
    if (password) setAt(config, PASSWORD, password);
    return config;
  }

  async setConfig(config: StageValues): Promise<void> {
    const stored = serialisableCopy(config);
    const password = config.dev?.mock?.user?.pass;
    removeAt(stored, PASSWORD);
    this.set(stored, 'config');
    const secrets = service(ProtectedStorage);
    await (password ? secrets.write(PASSWORD, password) : secrets.remove(PASSWORD));
  }

  /** Puts the kept password into the configuration. The configuration itself is needed before the phone can tell it. */
  async restorePassword(): Promise<void> {
    const secrets = service(ProtectedStorage);
    if (!this.getConfig()) return void (await secrets.remove(PASSWORD));
    const password = await secrets.read(PASSWORD);
    if (password) service(CONFIG).stage.dev.mock.user.pass = password;
  }

  getTags(): RememberedTag[] | undefined {
    return this.get<RememberedTag[]>('tags');
  }

  setTags(tags: RememberedTag[]): void {
    this.set(tags.slice(-REMEMBERED_TAGS), 'tags');
  }

  override unset(path?: string): void {
    super.unset(path);
    if (!path) void service(ProtectedStorage).remove(PASSWORD);
  }

  loadDatabase(name: string): Promise<Uint8Array | undefined> {
    return imageStore.load(name);
  }

  async saveDatabase(name: string, bytes: Uint8Array): Promise<void> {
    await imageStore.save(name, bytes);
  }

  async dropDatabase(name: string): Promise<void> {
    await imageStore.remove(name);
  }

  async dropDatabases(): Promise<void> {
    await imageStore.clear();
  }
}

/** Start-up step. */
export function restoreDeveloperPassword(): void {
  void service(DebugStorage).restorePassword();
}
