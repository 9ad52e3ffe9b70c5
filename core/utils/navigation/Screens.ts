import { Injectable } from '@angular/core';
import { Subject, filter, firstValueFrom, map } from 'rxjs';
import {
  LeavableScreen,
  ScreenChange,
  ScreenParams,
  ScreenParts,
  ScreenState,
} from 'core/utils/navigation/ScreenState';
import { ScreenEvent } from 'core/utils/navigation/ScreenView';
import { screenTable } from 'core/utils/navigation/screenTable';
import { StateName } from 'core/utils/navigation/State';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';

type Manner = Partial<Pick<ScreenChange, 'direction' | 'animated'>>;

/**
 * Named screens and the change between them. Preload step, screen and saved record of a visit share one parameter
 * object. Everyone changes screens through `StateService`, which adds the app's rules.
 */
@Injectable({ providedIn: 'root' })
export class Screens {
  readonly start = new Subject<ScreenChange>();
  readonly success = new Subject<ScreenChange>();
  readonly error = new Subject<{ change: ScreenChange; cause: unknown }>();
  /** The events of every screen, in the order in which they happen. */
  readonly viewEvents = new Subject<ScreenEvent>();
  /** Asks the outlet to forget the screens it keeps for the way back. */
  readonly dropKept = new Subject<void>();

  /** A screen stands in the page. A page that nobody sees gets no further: it has no frames for the transition. */
  readonly drawn = new Subject<void>();
  readonly firstScreenDrawn = firstValueFrom(this.drawn);

  readonly firstScreenShown: Promise<void> = firstValueFrom(
    this.viewEvents.pipe(
      filter(({ name }) => name === 'afterEnter'),
      map(() => undefined),
    ),
  );

  readonly states: readonly ScreenState[] = screenTable.map((state) => ({ ...state }));
  current?: ScreenState;
  params: ScreenParams = {};
  /** The component that the user sees. */
  shown?: LeavableScreen;
  /** The parameters of the visit that the user sees. They lag behind `params` while a screen moves in. */
  entered?: ScreenParams;
  private latest?: ScreenChange;

  /** Ties components and preload steps to the rows of the table. */
  register(parts: Partial<Record<StateName, ScreenParts>>): void {
    for (const state of this.states) Object.assign(state, parts[state.name]);
  }

  find(name: string | undefined): ScreenState | undefined {
    return this.states.find((state) => state.name === name);
  }

  /** The screens above this one, nearest first. */
  wayBack(state: ScreenState): ScreenState[] {
    const way: ScreenState[] = [];
    let level = state.level;
    for (const above of this.states.slice(0, this.states.indexOf(state)).reverse()) {
      if (above.level !== level - 1) continue;
      way.push(above);
      level--;
    }
    return way;
  }

  async go(name: string, params?: ScreenParams | null, manner?: Manner): Promise<void> {
    const to = this.find(name);
    if (!to?.component) throw new Error(`There is no screen ${name}`);

    const change: ScreenChange = {
      from: this.current,
      fromParams: this.params,
      to,
      params: { ...to.params, ...params },
      direction: 'forward',
      animated: true,
      ...manner,
    };
    this.latest = change;
    this.start.next(change);
    try {
      await (to.preloader ? service(to.preloader).fetch(change.params) : to.preload?.(change.params));
      // To take in a long answer and to build the screen for it in one turn would freeze a slow phone.
      if (to.preloader) await service(Time).nextTurn();
    } catch (cause) {
      this.fail(change, cause);
      throw cause;
    }
    if (this.latest !== change) throw new Error(`The change to ${name} was overtaken by ${this.latest.to.name}`);

    this.current = to;
    this.params = change.params;
    this.success.next(change);
  }

  /** The screen was accepted and could not be drawn: the one before it is still there. */
  undo(change: ScreenChange, cause: unknown): void {
    if (this.params === change.params) {
      this.current = change.from;
      this.params = change.fromParams;
    }
    this.fail(change, cause);
  }

  /** A change that was overtaken leaves the progress display to the newer one. */
  private fail(change: ScreenChange, cause: unknown): void {
    if (this.latest === change) this.error.next({ change, cause });
  }
}
