import { Injectable, inject } from '@angular/core';
import { fromEvent } from 'rxjs';
import { ScreenParams, ScreenState } from 'core/utils/navigation/ScreenState';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { Platform } from 'core/utils/platform/Platform';

/** Opens the first screen, and in a desktop browser ties the address after the `#` to the screen shown. */
@Injectable({ providedIn: 'root' })
export class ScreenAddress {
  private readonly screens = inject(Screens);
  private readonly isBrowser = inject(Platform).isBrowser;

  start(): void {
    if (this.isBrowser) {
      fromEvent(window, 'hashchange').subscribe(() => this.open(location.hash.slice(1)));
      // Replaced and not added to the history: the way back follows the tree of screens, not the browser.
      this.screens.success.subscribe(({ to, params }) => history.replaceState(null, '', `#${pathOf(to, params)}`));
    }
    this.open(this.isBrowser ? location.hash.slice(1) : '');
  }

  private open(path: string): void {
    const match = this.match(path);
    const { current } = this.screens;
    // Nobody is logged in at the start, nor on the screens that need no login.
    const allowed = match && (match.state.nonRestrictive || (current && !current.nonRestrictive));
    const opened = allowed ? this.screens.go(match.state.name, match.params) : this.screens.go(State.LOGIN);
    opened.catch(() => undefined); // `Screens` has told it already.
  }

  /** A path without parameters wins: "/zone/timetrack" is not the zone "timetrack". */
  private match(path: string): { state: ScreenState; params: ScreenParams } | undefined {
    const screens = this.screens.states.filter(({ component }) => component);
    const exact = screens.find(({ url }) => url === path);
    if (exact) return { state: exact, params: {} };
    for (const state of screens) {
      const params = readPath(state.url, path);
      if (params) return { state, params };
    }
    return undefined;
  }
}

function readPath(url: string, path: string): ScreenParams | undefined {
  const expected = url.split('/');
  const given = path.split('/');
  if (given.length !== expected.length) return undefined;
  const params: ScreenParams = {};
  for (const [i, segment] of expected.entries()) {
    if (segment.startsWith(':') && given[i]) params[segment.slice(1)] = decode(given[i]);
    else if (segment !== given[i]) return undefined;
  }
  return params;
}

/** What somebody typed may hold a lone percent sign. */
function decode(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

function pathOf({ url }: ScreenState, params: ScreenParams): string {
  return url.replace(/:(\w+)/g, (_segment, name: string) => {
    const value = params[name];
    return typeof value === 'string' || typeof value === 'number' ? encodeURIComponent(value) : '';
  });
}
