import { Config } from 'core/utils/config/Config';
import { InAppBrowser } from 'core/utils/InAppBrowser';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { ApkUpdateLoader } from 'core/utils/update/ApkUpdateLoader';

/** Leads to the newest package of the app: an iPhone gets it from its store. */
export function openUpdatePage(): void {
  if (!service(Platform).isIOS) return service(ApkUpdateLoader).download();
  const { url } = service(Config).stage.ios.store;
  if (url) service(InAppBrowser).openInExternalBrowser(url);
}
