import { Injectable, NgZone, inject } from '@angular/core';
import { printLocalStorage, printSession, printSessionStorage } from 'core/module/debug/console/printStorage';
import { DebugRequestManipulator } from 'core/module/debug/console/DebugRequestManipulator';
import type { DebugObject, Readable } from 'core/module/debug/debugObject';
import * as _ from 'core/utils/_';
import { Config } from 'core/utils/config/Config';
import type { StageValues } from 'core/utils/config/StageConfig';
import { DBError } from 'core/utils/errors/$error';
import { FileSystem } from 'core/utils/files/FileSystem';
import { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { NFCService } from 'core/utils/nfc/NFCService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { VibrationService } from 'core/utils/phone/VibrationService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';
import { DEVELOPER_SERVICES } from 'core/utils/tokens/DEVELOPER_SERVICES';

type Functions = Record<string, (...args: never[]) => unknown>;

/** What developers can do from the console. Its texts are theirs, and not translated. */
@Injectable({ providedIn: 'root' })
export class DebugPublicFunctions {
  private readonly config = inject(Config);
  private readonly files = inject(FileSystem);
  private readonly hooks = inject(HookService);
  private readonly http = inject(DebugRequestManipulator);
  private readonly log = inject(Log);
  private readonly nfc = inject(NFCService);
  private readonly notifications = inject(NotificationService);
  private readonly services = inject(DEVELOPER_SERVICES);
  private readonly toasts = inject(ToastService);
  private readonly vibration = inject(VibrationService);
  private readonly zone = inject(NgZone);
  private readonly shownToasts: string[] = [];

  private readonly functions = {
    inject: (name: string) => this.find(name),
    printLocalStorage,
    printSession,
    printSessionStorage,
    backbutton: () => document.dispatchEvent(new Event('backbutton')),
    listFiles: (path: string) => this.files.listFiles(path).then(console.log, console.error),
    throwJSError: () => this.throwError(),
    showNotification: () => this.showNotification(),
    showShortToast: () => this.toasts.showShortToast(`Kurzer Toast: ${_.randomString()}`),
    showLongToast: () => this.toasts.showLongToast(`Langer Toast: ${_.randomString()}`),
    getISODate: () => new Date().toISOString(),
    config: (values: StageValues) => void _.merge(this.config.stage, values),
    location: (fields: Partial<Position>) => this.hooks.execute(this.hooks.HOOK.NEW_POSITION, new Position(fields)),
    scanTag: (tag?: string | Readable) => this.scanTag(tag),
  } satisfies Functions;

  addTo(target: DebugObject): void {
    // Not before: what other users were told is nobody's business.
    this.hooks.register(this.hooks.HOOK.TOAST, (text: string) => this.shownToasts.push(text));
    Object.assign(target, { toasts: this.shownToasts, http: this.http }, this.insideZone(this.functions));
  }

  scanTag(tag?: string | Readable): void {
    const id = typeof tag === 'object' ? (tag.classifier ?? tag.identifier) : tag;
    this.vibration.short();
    this.nfc.onTagScanned(id ?? _.randomString());
  }

  /** The console calls from outside of Angular's zone, and the screens would not show what has changed. */
  private insideZone(functions: Functions): Functions {
    const bring = (run: Functions[string]) => {
      return (...args: never[]) => this.zone.run(() => run(...args));
    };
    return _.mapValues(functions, bring);
  }

  private find(name: string): unknown {
    if (!Object.hasOwn(this.services, name)) {
      throw new Error(`No service ${name}. There are: ${Object.keys(this.services).join(', ')}`);
    }
    return service(this.services[name]);
  }

  private throwError(): never {
    this.toasts.showShortToast('Beispielfehler');
    this.log.error('Beispielfehler', new DBError('Beispiel'));
    throw new DBError('Beispiel');
  }

  private async showNotification(): Promise<void> {
    const { AGENDA } = this.notifications.CHANNEL;
    await this.notifications.show('Termin Titel', 'Termin Besachreibung', AGENDA, { alwaysShow: true });
    this.toasts.showLongToast('Notification wurde geklickt');
  }
}
