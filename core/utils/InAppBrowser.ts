import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Platform } from 'core/utils/platform/Platform';
import { PluginManager } from 'core/utils/plugin/PluginManager';
import { Time } from 'core/utils/time/Time';
import { VersionService } from 'core/utils/update/VersionService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { ToastService } from 'core/utils/toast/ToastService';

interface Browser {
  open(address: string, target: '_blank' | '_system', options: string): void;
}

/** Nothing but the page and a bar to close it; the back key does not page back inside. */
const PAGE_ONLY = 'location=no,footer=yes,hardwareback=no,hidenavigationbuttons=yes,hideurlbar=yes';

/** Older packages have another engine for such pages on iOS, and must be told to take it. */
const WITH_MODERN_ENGINE = '8.1.0';

const WEB_MAP_SEARCH = 'https://maps.google.com/maps?q=loc:';
const IOS_MAP_SEARCH = 'maps://?q=';
const ANDROID_MAP_SEARCH = 'geo:0,0?q=';

const LINKS_LIMIT_MS = 500;
const MAIL_APP_MS = 1000;

/** The app's one way out of itself: web pages, maps, phone calls, e-mails. */
@Injectable({ providedIn: 'root' })
export class InAppBrowser extends PluginManager<Browser> {
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly versions = inject(VersionService);
  private readonly vibration = inject(VibrationService);

  constructor() {
    super({ PLUGIN_PATH: 'cordova.InAppBrowser', PLUGIN_NAME: 'InAppBrowser' });
  }

  /** Shows a web page over the app. */
  open(address: string): void {
    if (this.platform.isBrowser) {
      openWindow(address);
      return;
    }
    this.vibration.short();
    void this.showPage(address);
  }

  /** Hands an address to the system: its browser, or the app that it has for such addresses. */
  openInExternalBrowser(address: string): void {
    if (this.platform.isBrowser) openWindow(address);
    else this.exAndLog('open')(address, '_system', 'location=yes');
  }

  /** Searches a place on the system's map: a postal address, or latitude and longitude with a comma between. */
  openAddress(place: string): void {
    const { isBrowser, isIOS } = this.platform;
    const search = isBrowser ? WEB_MAP_SEARCH : isIOS ? IOS_MAP_SEARCH : ANDROID_MAP_SEARCH;
    // A comma separates coordinates. All other characters with a meaning in addresses would cut the search short.
    this.openInExternalBrowser(search + encodeURIComponent(place).replaceAll('%2C', ','));
  }

  call(number: string): void {
    this.vibration.short();
    this.log.file.quiet('Dialing', number);
    this.ex('open')(`tel:${number}`, '_system', 'location=yes');
  }

  /** Only the app that opens tells that there is one. */
  mail(address: string): void {
    this.vibration.short();
    this.log.file.quiet('Mailing', address);
    const watch = setTimeout(() => {
      stop();
      this.toasts.showLongToast('NO_EMAIL_APP');
    }, MAIL_APP_MS);
    const stop = this.hooks.register(this.hooks.HOOK.APP_PAUSED, () => {
      clearTimeout(watch);
      stop();
    });
    this.ex('open')(`mailto:${address}`, '_system', 'location=yes');
  }

  /** Makes links inside texts from the server open outside of the app. Call it again after new text was shown. */
  replaceLinks(selector: string): void {
    const find = () => [...document.querySelectorAll<HTMLAnchorElement>(selector)];
    this.time
      .wait(() => find().length, LINKS_LIMIT_MS)
      .then(
        () => find().forEach((link) => this.leadOutside(link)),
        () => undefined, // a text without links
      );
  }

  private async showPage(address: string): Promise<void> {
    await this.time.waitToLoad(this.versions, 'baseVersion').catch(() => undefined); // then it counts as old
    const isModern = this.versions.isBaseVersionAtLeast(WITH_MODERN_ENGINE);
    this.ex('open')(address, '_blank', `${PAGE_ONLY},usewkwebview=${isModern ? 'yes' : 'no'}`);
  }

  private leadOutside(link: HTMLAnchorElement): void {
    link.onclick = (event) => {
      event.preventDefault();
      event.stopImmediatePropagation();
      this.openInExternalBrowser(link.href);
    };
  }
}

function openWindow(address: string): void {
  window.open(address, '_blank', 'noopener');
}
