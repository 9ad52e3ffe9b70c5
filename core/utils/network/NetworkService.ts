import { Injectable, NgZone, inject } from '@angular/core';
import { HookName } from 'core/utils/Hook';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { SESSION_CHECK } from 'core/utils/tokens/SESSION_CHECK';

const PING_INTERVAL_MS = 2500;
const PING_LIMIT_MS = 2000;

/** Knows whether the app is connected. A reply of the server proves it, whatever the phone reports. */
@Injectable({ providedIn: 'root' })
export class NetworkService {
  online = true;
  private readonly hooks = inject(HookService);
  private readonly time = inject(Time);
  private readonly zone = inject(NgZone);
  private pinging?: ReturnType<typeof setInterval>;

  constructor() {
    this.hooks.register(this.hooks.HOOK.RESPONSE, () => this.connected());
    // The phone announces changes on the document, a browser on the window.
    for (const source of [document, window]) {
      source.addEventListener('online', () => this.zone.run(() => this.connected()));
      source.addEventListener('offline', () => this.zone.run(() => this.disconnected()));
    }
  }

  /** "wifi", "none" and the like; a desktop browser tells none. */
  getConnectionType(): string | undefined {
    return (navigator as { connection?: { type?: string } }).connection?.type;
  }

  /**
   * The phone itself knows that there is no network. It is worth trying less often then, but not never: some phones
   * don't notice when it is back.
   */
  get isCutOff(): boolean {
    return !navigator.onLine || this.getConnectionType() === 'none';
  }

  /** Asks the server again and again, for screens that show the connection. Pair each start with a stop. */
  startPinging(): void {
    this.stopPinging();
    this.pinging = setInterval(() => void this.ping(), PING_INTERVAL_MS);
  }

  stopPinging(): void {
    clearInterval(this.pinging);
  }

  private async ping(): Promise<void> {
    try {
      await service(SESSION_CHECK).checkUserSession(this.time.delay(PING_LIMIT_MS));
    } catch (failure) {
      // A server that ends a session is there.
      this.online = !!(failure as { sessionExpired?: boolean } | undefined)?.sessionExpired;
    }
  }

  private connected(): void {
    this.change(true, this.hooks.HOOK.CONNECTION_ESTABLISHED);
  }

  private disconnected(): void {
    this.change(false, this.hooks.HOOK.CONNECTION_LOST);
  }

  /** Whoever hears of the change still finds the old state; a handler that fails does not keep it from changing. */
  private change(online: boolean, news: HookName): void {
    if (this.online === online) return;
    try {
      this.hooks.execute(news);
    } finally {
      this.online = online;
    }
  }
}

/** Start-up step. */
export function startNetwork(): void {
  service(NetworkService);
}
