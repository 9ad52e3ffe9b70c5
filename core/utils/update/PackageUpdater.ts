/** What the package server and the phone tell of an installation package. */
export interface PackageInfo {
  app?: { version?: { name?: string } };
}

/** In bytes. */
export interface PackageProgress {
  percent: number;
  written: number;
  total: number;
}

/**
 * The facility that renews the app's installation package, where that did not come from a store. There are two
 * generations of it. The folder is that of the package server, with "/" at its end.
 */
export interface PackageUpdater {
  isInstalled(): boolean;
  isDownloaded(version: string, folder: string): Promise<boolean>;
  download(folder: string, onProgress?: (progress: PackageProgress) => void): Promise<void>;
  /** Hands the downloaded package to the phone's installer. */
  install(): Promise<void>;
  stop(): Promise<void>;
}
