import { Injectable, inject } from '@angular/core';
import { Log } from 'core/utils/log/Log';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import type { PackageProgress, PackageUpdater } from 'core/utils/update/PackageUpdater';

interface Observer {
  downloadProgress(percent: number, total: number, written: number): void;
  exception(message: string): void;
}

interface Updater {
  setObserver(observer: Observer): void;
  check(folder: string, ok: Success<{ version?: string; ready?: boolean }>, err: Failure): void;
  download(ok: Success, err: Failure): void;
  install(ok: Success, err: Failure): void;
  stop(ok: Success, err: Failure): void;
}

/** The older updater. It loads from the folder that it was asked about last. */
@Injectable({ providedIn: 'root' })
export class ApkUpdatePluginLegacy extends PluginManager<Updater> implements PackageUpdater {
  private readonly log = inject(Log);

  constructor() {
    super({
      PLUGIN_PATH: 'plugins.apkUpdaterLegacy',
      PLUGIN_NAME: 'ApkUpdaterLegacy',
      androidOnly: true,
      limitsMs: { check: NO_LIMIT, download: NO_LIMIT, install: NO_LIMIT },
    });
  }

  async isDownloaded(version: string, folder: string): Promise<boolean> {
    const found = await this.ask('check', `${folder}archive`);
    return found.version === version && !!found.ready;
  }

  async download(_folder: string, onProgress?: (progress: PackageProgress) => void): Promise<void> {
    if (onProgress) {
      this.ex('setObserver')({
        downloadProgress: (percent, total, written) => onProgress({ percent, written, total }),
        exception: (message) => this.log.info('Apk updater', message),
      });
    }
    await this.ask('download');
  }

  install(): Promise<void> {
    return this.askAndLog('install');
  }

  stop(): Promise<void> {
    return this.ask('stop');
  }
}
