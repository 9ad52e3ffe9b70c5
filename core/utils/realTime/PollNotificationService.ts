import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { NetworkService } from 'core/utils/network/NetworkService';
import { CoolDownService } from 'core/utils/time/CoolDownService';
import { Time } from 'core/utils/time/Time';
import { type EventType, SERVER_EVENTS, type ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';

/** Requests that have not failed for so long prove the connection. */
const CONNECTED_AFTER_MS = 3000;
const PAUSE_AFTER_FAILURE_MS = 5000;
const PAUSE_WITHOUT_NETWORK_MS = 20_000;
const LOOK_MS = 1000;
/** A server that answers at once, without holding the request, is not flooded. */
const COOL_DOWN = { name: 'POLL_NOTIFICATIONS', pauseMs: 20_000, calls: 3, windowMs: 1000 };

/**
 * Keeps one request open at the server, which answers it with what has happened for the user. The same request tells
 * whether the server can be reached: the technical alarm lives on it.
 */
@Injectable({ providedIn: 'root' })
export class PollNotificationService {
  private readonly config = inject(Config);
  private readonly coolDown = inject(CoolDownService);
  private readonly events = inject(SERVER_EVENTS);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly network = inject(NetworkService);
  private readonly time = inject(Time);
  /** The one loop that is wanted. A loop that has been stopped finds another one here, or none. */
  private loop?: symbol;
  private connected = false;
  /** Runs from the first request after which none has failed. */
  private check?: ReturnType<typeof setTimeout>;

  constructor() {
    const { name, pauseMs, calls, windowMs } = COOL_DOWN;
    this.coolDown.addCoolDownConfig(name, pauseMs, calls, windowMs, { singleChain: true });
    this.hooks.register(this.hooks.HOOK.RESET_APP, () => this.stop());
  }

  start(types: EventType[]): void {
    if (!types.length) return;
    if (this.config.stage.dev.disable.polling) {
      this.log.info('Polling disabled by config');
    } else if (this.loop) {
      this.log.warn('Polling is already active');
    } else {
      this.loop = Symbol('poll');
      void this.run(this.loop, types);
    }
  }

  stop(): void {
    this.loop = undefined;
    this.forgetConnection();
    this.events.cancel('poll');
  }

  private async run(loop: symbol, types: EventType[]): Promise<void> {
    while (this.loop === loop) {
      await this.pollOnce(loop, types);
      if (this.loop === loop) await this.coolDown.executeIfPossible(COOL_DOWN.name, () => undefined);
    }
  }

  private async pollOnce(loop: symbol, types: EventType[]): Promise<void> {
    this.check ??= setTimeout(() => this.connect(), CONNECTED_AFTER_MS);
    let events: ServerEvent[];
    try {
      events = await this.events.poll(types);
    } catch {
      if (this.loop === loop) this.disconnect();
      return this.pause();
    }
    if (this.loop === loop) this.hooks.execute(this.hooks.HOOK.API_EVENT, events);
  }

  /** Without a network nobody needs to ask, until it is back or the phone may have missed that. */
  private async pause(): Promise<void> {
    if (!this.network.isCutOff) return this.time.delay(PAUSE_AFTER_FAILURE_MS);
    await this.time.wait(() => !this.network.isCutOff, PAUSE_WITHOUT_NETWORK_MS, LOOK_MS).catch(() => undefined);
  }

  private connect(): void {
    this.connected = true;
    this.hooks.execute(this.hooks.HOOK.POLL_CONNECTED, CONNECTED_AFTER_MS);
  }

  private disconnect(): void {
    const { connected } = this;
    this.forgetConnection();
    if (connected) this.hooks.execute(this.hooks.HOOK.POLL_DISCONNECTED);
  }

  private forgetConnection(): void {
    clearTimeout(this.check);
    this.check = undefined;
    this.connected = false;
  }
}
