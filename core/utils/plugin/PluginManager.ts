import { NgZone, inject } from '@angular/core';
import { NotFound } from 'core/utils/errors/$error';
import { Platform } from 'core/utils/platform/Platform';
import { answerWithin, NO_ANSWER } from 'core/utils/plugin/answerWithin';
import type { Failure, Success } from 'core/utils/plugin/callbacks';
import { Answer, Member, MemberPath, OwnArguments, SafeMember } from 'core/utils/plugin/members';
import { optionalService } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { LOG } from 'core/utils/tokens/LOG';

export interface PluginDeclaration<Facility extends object = object> {
  /** Where the phone's bridge puts the facility: member names below the page's global object, joined by points. */
  PLUGIN_PATH: string;
  /** The name in log lines, by default the path. */
  PLUGIN_NAME?: string;
  iosOnly?: boolean;
  androidOnly?: boolean;
  /** The facility comes from a script, not from the phone, and so works in a desktop browser too. */
  jsPlugin?: boolean;
  /**
   * How long a member may take for its answer, in ms, where the usual 5 s do not fit: `NO_LIMIT` when a person answers,
   * another screen opens or a server is asked.
   */
  limitsMs?: Partial<Record<MemberPath<Facility>, number>>;
}

export const USUAL_LIMIT_MS = 5000;
export const NO_LIMIT = Infinity;
const LONGEST_PATIENCE_MS = 60_000;

/** Some facilities show up only after the bridge has reported that it is ready. */
const LATE_FACILITY_MS = 2000;

const doNothing = () => undefined;

/**
 * The base of every wrapper of a facility of the phone. A missing facility or member never throws into a caller:
 * the promise form fails with `NotFound`, everything else does nothing. One that never answers fails with `NO_ANSWER`.
 *
 * `Facility` describes what the phone puts at the path; members that older phones lack are declared like all others.
 */
export abstract class PluginManager<Facility extends object> {
  readonly PLUGIN_PATH: string;
  readonly PLUGIN_NAME: string;
  protected plugin: Facility | null = null;
  // Private to the language, not only to TypeScript: wrappers have a `time` or a `zone` of their own.
  readonly #zone = inject(NgZone);
  readonly #time = inject(Time);
  readonly #limitsMs: Partial<Record<string, number>>;
  /** The members that have left their latest call without an answer. */
  readonly #silent = new Set<string>();
  /** For members that have answered too late: asked anew with the same limit, a slow phone would never be done. */
  readonly #patienceMs = new Map<string, number>();

  protected constructor(declaration: PluginDeclaration<Facility>) {
    this.PLUGIN_PATH = declaration.PLUGIN_PATH;
    this.PLUGIN_NAME = declaration.PLUGIN_NAME ?? declaration.PLUGIN_PATH;
    this.#limitsMs = declaration.limitsMs ?? {};
    const platform = inject(Platform);
    if (isMadeFor(platform, declaration)) platform.onReady(() => this.#bind());
  }

  isInstalled(): boolean {
    return this.plugin !== null;
  }

  /** Resolves once the facility is there, and fails with "Timeout" when it is not within two seconds. */
  async onLoad(): Promise<void> {
    if (!this.isInstalled()) await this.#time.wait(() => this.isInstalled(), LATE_FACILITY_MS);
  }

  isMissing(path: MemberPath<Facility>): boolean {
    return memberAt(this.plugin, path) == null;
  }

  /**
   * The member at the path, ready to be called. `true` in place of the reject callback logs the call.
   * A missing function does nothing; so does what stands in for a missing value.
   */
  ex<Path extends MemberPath<Facility>>(
    path: Path,
    reject?: ((failure: NotFound) => void) | true,
    logged = reject === true,
  ): SafeMember<Member<Facility, Path>> {
    return this.#find(path, reject === true ? undefined : reject, logged) as SafeMember<Member<Facility, Path>>;
  }

  /**
   * Like `ex`, but its call-backs stay outside of Angular's zone: for what reports hundreds of times a second. Whoever
   * shows something of it refreshes at his own pace.
   */
  protected exOutside<Path extends MemberPath<Facility>>(
    path: Path,
    reject?: (failure: NotFound) => void,
  ): SafeMember<Member<Facility, Path>> {
    return this.#find(path, reject, true, false) as SafeMember<Member<Facility, Path>>;
  }

  exAndLog<Path extends MemberPath<Facility>>(
    path: Path,
    reject?: (failure: NotFound) => void,
  ): SafeMember<Member<Facility, Path>> {
    return this.ex(path, reject, true);
  }

  /**
   * The usual promise form: calls a member whose last two arguments are its success and its failure callback. The phone
   * has 5 s for the answer, or what the declaration says. A member that has answered too late gets twice as long.
   */
  protected ask<Path extends MemberPath<Facility>>(
    path: Path,
    ...args: OwnArguments<Member<Facility, Path>>
  ): Promise<Answer<Member<Facility, Path>>> {
    return this.#request(path, false, (member, ok, err) => member(...args, ok, err));
  }

  /** The promise form with a log line for each call. */
  protected askAndLog<Path extends MemberPath<Facility>>(
    path: Path,
    ...args: OwnArguments<Member<Facility, Path>>
  ): Promise<Answer<Member<Facility, Path>>> {
    return this.#request(path, true, (member, ok, err) => member(...args, ok, err));
  }

  /** The promise form for a member that takes its call-backs in an order of its own. */
  protected askBy<Path extends MemberPath<Facility>, Result>(
    path: Path,
    call: (member: SafeMember<Member<Facility, Path>>, ok: Success<Result>, err: Failure) => void,
    logged = false,
  ): Promise<Result> {
    return this.#request<Result, SafeMember<Member<Facility, Path>>>(path, logged, call);
  }

  #request<Result, Found = (...all: unknown[]) => void>(
    path: string,
    logged: boolean,
    call: (member: Found, ok: Success<Result>, err: Failure) => void,
  ): Promise<Result> {
    const ask = (ok: Success<Result>, err: Failure) => call(this.#find(path, err, logged) as Found, ok, err);
    const limitMs = this.#limitsMs[path] ?? this.#patienceMs.get(path) ?? USUAL_LIMIT_MS;
    const reply = new Promise<Result>(ask);
    if (limitMs === NO_LIMIT) return reply;
    const answer = answerWithin<Result>(limitMs, (ok, err) => void reply.then(ok, err));
    answer.then(
      () => this.#silent.delete(path),
      (error: unknown) => {
        if (error !== NO_ANSWER) return void this.#silent.delete(path);
        this.#noteSilence(path);
        const isOnlySlow = () => void this.#patienceMs.set(path, Math.min(2 * limitMs, LONGEST_PATIENCE_MS));
        reply.then(isOnlySlow, isOnlySlow);
      },
    );
    return answer;
  }

  /** Once, however often the member is asked again. */
  #noteSilence(path: string): void {
    if (this.#silent.has(path)) return;
    this.#silent.add(path);
    optionalService(LOG)?.warn(`${this.PLUGIN_NAME}: no answer to ${path}`);
  }

  /**
   * Brings a call-back into Angular's zone: the phone calls from outside, and the screens would not show the change.
   * The call-backs among the arguments of `ex` and `ask` are brought inside already.
   */
  protected inside<Args extends unknown[], Result>(callback: (...args: Args) => Result): (...args: Args) => Result {
    return (...args) => this.#zone.runGuarded(() => callback(...args));
  }

  #bind(): void {
    if (this.#take()) return;
    this.#time
      .wait(() => this.#take(), LATE_FACILITY_MS)
      .catch(() => void optionalService(LOG)?.warn(`Plugin failed: ${this.PLUGIN_NAME}`));
  }

  #take(): boolean {
    const facility = memberAt(globalThis, this.PLUGIN_PATH);
    if (facility == null) return false;
    this.plugin = facility as Facility;
    optionalService(LOG)?.info(`Plugin loaded: ${this.PLUGIN_NAME}`);
    return true;
  }

  #find(path: string, reject: ((failure: NotFound) => void) | undefined, logged: boolean, inside = true): unknown {
    if (!this.plugin) {
      reject?.(new NotFound());
      return doNothing;
    }
    const member = memberAt(this.plugin, path);
    if (member == null) {
      optionalService(LOG)?.warn(`Plugin method not found: ${this.PLUGIN_PATH}.${path}`);
      reject?.(new NotFound());
      return doNothing;
    }
    if (logged) optionalService(LOG)?.info(`${this.PLUGIN_NAME}: ${path}`);
    if (typeof member !== 'function') return member;
    const owner = memberAt(this.plugin, path.split('.').slice(0, -1).join('.'));
    return (...args: unknown[]): unknown =>
      Reflect.apply(member, owner, inside ? args.map((arg) => this.#bringInside(arg)) : args);
  }

  /** Some facilities take their call-backs inside a record. */
  #bringInside(argument: unknown): unknown {
    if (typeof argument === 'function') return this.inside(argument as (...args: unknown[]) => unknown);
    if (!isPlainRecord(argument) || !Object.values(argument).some((value) => typeof value === 'function')) {
      return argument;
    }
    return Object.fromEntries(Object.entries(argument).map(([name, value]) => [name, this.#bringInside(value)]));
  }
}

function isMadeFor(platform: Platform, { iosOnly, androidOnly, jsPlugin }: PluginDeclaration): boolean {
  if (iosOnly && platform.isAndroid) return false;
  if (androidOnly && platform.isIOS) return false;
  return platform.isDevice || !!jsPlugin;
}

function memberAt(root: unknown, path: string): unknown {
  const names = path ? path.split('.') : [];
  return names.reduce((owner, name) => (owner as Record<string, unknown> | null | undefined)?.[name], root);
}

function isPlainRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
}
