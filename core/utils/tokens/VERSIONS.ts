import { InjectionToken } from '@angular/core';

/** The installed versions: of the app's scripts and of the package that brought them; not set until they are known. */
export interface InstalledVersions {
  appVersion?: string;
  baseVersion?: string;
}

export const VERSIONS = new InjectionToken<InstalledVersions>('VersionService');
