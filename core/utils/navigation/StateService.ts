import { Injectable, inject } from '@angular/core';
import { UserCanceledException } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { Direction, ScreenChange, ScreenParams } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { service } from 'core/utils/service';
import { StateParamsSessionStorage } from 'core/utils/storage/session/StateParamsSessionStorage';
import { Time } from 'core/utils/time/Time';

export interface GoOptions {
  /** Passes the limit of one change every 300 ms. */
  fast?: boolean;
  disableAnimate?: boolean;
  goingBack?: boolean;
  /** Lays the parameters over the saved ones of the screen instead of replacing them. */
  assignParams?: boolean;
}

export interface GoBackOptions {
  /** 2 passes over one screen; anything else goes up one. */
  steps?: number;
  fast?: boolean;
  params?: ScreenParams;
}

const LIMIT_MS = 300;

/** The single road between screens: it limits their pace, remembers their parameters and knows the way back. */
@Injectable({ providedIn: 'root' })
export class StateService {
  readonly STATE = State;
  private readonly screens = inject(Screens);
  private readonly saved = inject(StateParamsSessionStorage);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly time = inject(Time);
  /** Of the latest change; nothing before the first one. A change without animation leaves it as it was. */
  direction?: Direction;
  /** The first screen is entered without `go`, and must not touch what an earlier session has saved. */
  private loaded = false;

  constructor() {
    this.screens.success.subscribe((change) => this.onSuccess(change));
    this.screens.error.subscribe(({ change, cause }) => this.onFailure(change, cause));
  }

  getState(): string {
    return this.screens.current?.name ?? '';
  }

  /** The live parameters of the current screen: a change to them lasts. */
  getParams<P extends object = ScreenParams>(): P {
    return this.screens.params as P;
  }

  is(name: string): boolean {
    return this.getState() === name;
  }

  /** Whether the screen needs a login. */
  isLoggedIn(name = this.getState()): boolean {
    return !this.screens.find(name)?.nonRestrictive;
  }

  canGoBack(name = this.getState()): boolean {
    return !this.screens.find(name)?.customExit;
  }

  isChildStateOf(parent: string, name = this.getState()): boolean {
    if (name === parent) return true;
    const state = this.screens.find(name);
    return !!state && this.screens.wayBack(state).some((above) => above.name === parent);
  }

  go(name: string, params?: ScreenParams | null, options?: GoOptions | null): Promise<void> {
    const change = this.change(name, params, options ?? {});
    // A refused change is no fault that nobody handled: it is logged, and most callers need not know.
    change.catch(() => undefined);
    return change;
  }

  /** Leads to the screen above, whatever way the user came. */
  goBack(options?: GoBackOptions | null): Promise<void> {
    const { current } = this.screens;
    const way = current ? this.screens.wayBack(current) : [];
    const passedOver = options?.steps === 2 ? way.shift() : undefined;
    const target = way.at(0);
    if (!target) return Promise.resolve();
    if (passedOver) void this.clearCache();
    const manner = { goingBack: true, fast: options?.fast, assignParams: true };
    const change = this.go(target.name, options?.params, manner);
    // A change that is refused forgets nothing.
    if (passedOver) change.then(() => void this.saved.unset(passedOver.name)).catch(() => undefined);
    return change;
  }

  /** Forgets all screens that are kept for the way back. */
  clearCache(): Promise<void> {
    this.screens.dropKept.next();
    return Promise.resolve();
  }

  private async change(name: string, params: ScreenParams | null | undefined, options: GoOptions): Promise<void> {
    if (!options.fast && this.time.tempLock('state-change', LIMIT_MS)) {
      this.log.warn(`Too soon after the last change of screen: ${name}`);
      return Promise.reject();
    }
    if (!this.screens.find(name)) this.log.warn('No such screen', name);
    this.loaded = true;
    if (!options.disableAnimate) this.direction = options.goingBack === true ? 'back' : 'forward';

    return this.screens.go(name, this.chooseParams(name, params, options.assignParams), {
      direction: this.direction ?? 'forward',
      animated: !options.disableAnimate,
    });
  }

  private chooseParams(name: string, params: ScreenParams | null | undefined, assign?: boolean) {
    if (params && !assign) return params;
    const saved = this.load(name);
    // Into the saved record itself, because on the way back its values win over those of the screen.
    return saved && params ? Object.assign(saved, params) : (saved ?? params);
  }

  private load(name: string): ScreenParams | undefined {
    const saved = this.saved.loadState(name);
    return saved && 'params' in saved ? saved.params : saved;
  }

  private onSuccess({ from, to, params, direction }: ScreenChange): void {
    if (direction === 'back') {
      if (this.loaded && from) void this.saved.unset(from.name);
      this.saved.resumeState(to.name, params);
    } else if (this.loaded) {
      this.saved.saveState(to.name, params);
    }
    if (to.name === State.LOGIN) this.hooks.execute(this.hooks.HOOK.RESET_APP);
    this.log.file.quiet(`State change: ${from?.name ?? ''} -> ${to.name}`);
  }

  private onFailure({ from, fromParams, to, params }: ScreenChange, cause: unknown): void {
    if (cause instanceof UserCanceledException) this.log.warn('User canceled state change', to.name);
    else this.log.warn('Preloader failed', cause);
    // With saved parameters it was entered and could not be drawn: a restored session must not lead there.
    if (from && this.load(to.name) === params) this.saved.saveState(from.name, fromParams);
  }
}

/** Start-up step: from now on changes of screen are remembered. */
export function startNavigation(): void {
  service(StateService);
}
