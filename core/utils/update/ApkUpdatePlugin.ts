import { Injectable } from '@angular/core';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import type { PackageInfo, PackageProgress, PackageUpdater } from 'core/utils/update/PackageUpdater';

interface Observer {
  onDownloadProgress?(report: { progress: number; bytes: number; bytesWritten: number }): void;
}

interface Updater {
  download(url: string, observer: Observer, ok: Success, err: Failure): void;
  getDownloadedUpdate(ok: Success<PackageInfo>, err: Failure): void;
  install(ok: Success, err: Failure): void;
  stop(ok: Success, err: Failure): void;
}

@Injectable({ providedIn: 'root' })
export class ApkUpdatePlugin extends PluginManager<Updater> implements PackageUpdater {
  constructor() {
    super({
      PLUGIN_PATH: 'plugins.apkUpdater',
      PLUGIN_NAME: 'ApkUpdater',
      androidOnly: true,
      limitsMs: { download: NO_LIMIT, getDownloadedUpdate: NO_LIMIT, install: NO_LIMIT },
    });
  }

  async isDownloaded(version: string): Promise<boolean> {
    try {
      return (await this.ask('getDownloadedUpdate')).app?.version?.name === version;
    } catch {
      return false;
    }
  }

  async download(folder: string, onProgress?: (progress: PackageProgress) => void): Promise<void> {
    await this.ask('download', `${folder}Quillmaren.zip`, {
      onDownloadProgress: ({ progress, bytes, bytesWritten }) =>
        onProgress?.({ percent: progress, written: bytesWritten, total: bytes }),
    });
  }

  install(): Promise<void> {
    return this.askAndLog('install');
  }

  stop(): Promise<void> {
    return this.ask('stop');
  }
}
