import { Injectable, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { Hook, HookName } from 'core/utils/Hook';
import { Platform } from 'core/utils/platform/Platform';
import { optionalService } from 'core/utils/service';
import { LOG } from 'core/utils/tokens/LOG';

export interface HookOptions {
  /** Higher runs first; default `LOW`. */
  priority?: number;
  /** Execution of this hook ends the registration. */
  cleanupHook?: HookName;
  /** Runs once. */
  cleanupOnExecution?: boolean;
  /** Passed over while the app is in the background; a registration for one run then stays. */
  foregroundOnly?: boolean;
}

interface Registration extends HookOptions {
  // A method, so that each handler may name the types of its arguments.
  callback?(p1: unknown, p2: unknown): unknown;
}

/**
 * Whoever executes these goes on whatever a handler does: the heartbeat, an alarm, a request on its way, the end of a
 * session.
 */
const NEVER_FAIL: ReadonlySet<string> = new Set<keyof typeof Hook>([
  'TICK',
  'ALARM',
  'RAW_REQUEST',
  'REQUEST',
  'RESPONSE',
  'REQUEST_REJECTED',
  'API_ERROR',
  'TOKEN_REFRESH',
  'OFFLINE_REQUEST_ADDED',
  'OFFLINE_REQUEST_SYNC',
  'OFFLINE_REQUEST_SYNCED',
  'OFFLINE_REQUEST_REJECTED',
  'SYNC_SERVICE_START',
  'BEFORE_LOGOUT',
  'LOGOUT',
  'RESET_APP',
  // A fault in one feature is no lost connection, which would sound an alarm.
  'API_EVENT',
  'NEW_POSITION',
  'GEO_FENCE_ENTERED',
  'LOCATION_TRACKING_STARTED',
  'LOCATION_TRACKING_STOPPED',
  'POLL_CONNECTED',
  'POLL_DISCONNECTED',
  // The clock itself must run, whoever only shows it.
  'WORK_TIME_TRACK_START',
  'WORK_TIME_TRACK_STOP',
]);

/** The event bus: services and screens register handlers for hooks, whoever has news executes them. */
@Injectable({ providedIn: 'root' })
export class HookService {
  readonly HOOK = Hook;
  readonly PRIORITY = { HIGH: 50, MEDIUM_HIGH: 40, MEDIUM: 30, LOW_MEDIUM: 20, LOW: 10 } as const;

  /** By hook and priority, in the order of registration. */
  private readonly pool = new Map<string, Map<number, Set<Registration>>>();
  private inForeground: boolean;

  constructor() {
    const platform = inject(Platform);
    this.inForeground = !platform.hasStartedUnseen;
    platform.onPause(() => (this.inForeground = false));
    platform.onResume(() => (this.inForeground = true));
    platform.onReady(() => this.checkHooks());
  }

  /** Gives the function that ends the registration. */
  register<P1 = unknown, P2 = unknown>(
    hook: HookName,
    callback: ((p1: P1, p2: P2) => unknown) | undefined,
    options: HookOptions = {},
  ): () => void {
    const registration: Registration = { ...options, callback };
    const priority = options.priority || this.PRIORITY.LOW;
    const priorities = this.prioritiesOf(hook);
    const registrations = priorities.get(priority) ?? new Set();
    priorities.set(priority, registrations.add(registration));
    return () => void registrations.delete(registration);
  }

  /**
   * Runs all handlers, also after one that throws; a fault in one feature must not silence the siren of another.
   * The first error then goes to the caller, unless nobody could do anything about it.
   */
  execute(hook: HookName, p1?: unknown, p2?: unknown): void {
    this.cleanUp(hook);
    const errors: unknown[] = [];
    const finished: (() => void)[] = [];
    const priorities = this.prioritiesOf(hook);

    for (const priority of _.numericalSort([...priorities.keys()])) {
      const registrations = priorities.get(priority)!;
      for (const registration of [...registrations]) {
        // A handler that ran before may have ended this registration.
        if (!registrations.has(registration) || (registration.foregroundOnly && !this.inForeground)) continue;
        if (registration.cleanupOnExecution) finished.push(() => registrations.delete(registration));
        try {
          if (registration.callback) registration.callback(p1, p2);
          else this.logError(`HookService callback is undefined: ${hook}`);
        } catch (error) {
          errors.push(error);
          this.logError(`Handler of ${hook} failed`, error);
        }
      }
    }
    for (const remove of finished) remove();
    if (errors.length && !NEVER_FAIL.has(hook)) throw errors[0];
  }

  private prioritiesOf(hook: string): Map<number, Set<Registration>> {
    const priorities = this.pool.get(hook) ?? new Map<number, Set<Registration>>();
    this.pool.set(hook, priorities);
    return priorities;
  }

  /** Ends the registrations that wait for this hook to end them. */
  private cleanUp(hook: string): void {
    for (const priorities of this.pool.values()) {
      for (const registrations of priorities.values()) {
        for (const registration of registrations) {
          if (registration.cleanupHook === hook) registrations.delete(registration);
        }
      }
    }
  }

  private logError(text: string, error?: unknown): void {
    optionalService(LOG)?.error(text, error);
  }

  private checkHooks(): void {
    for (const [key, value] of Object.entries(Hook)) {
      if (value !== key) throw new Error(`Corrupted Hook found: ${key}`);
    }
  }
}
