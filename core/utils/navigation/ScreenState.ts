import { Type } from '@angular/core';
import { StateName } from 'core/utils/navigation/State';

export type Direction = 'forward' | 'back';
export type ScreenParams = Record<string, unknown>;

/** What a feature adds to the row of its screen. */
export interface ScreenParts {
  component: Type<unknown>;
  /** Loads the screen's data into its parameters before it is entered. */
  preloader?: Type<{ fetch(params?: object | null): Promise<unknown> }>;
  /** In place of a preloader: for a screen that only sometimes needs one, or a moment's delay. */
  preload?: (params: ScreenParams) => unknown;
}

/** A screen that is not left without a question, such as one with a form, asks it here. */
export interface LeavableScreen {
  /** The site is the one to which the user would be led. */
  mayLeave?(siteId?: number): boolean | Promise<boolean>;
  /** Of a tour: nothing is left to be walked. */
  hasEnded?(): boolean;
}

export interface ScreenState extends Partial<ScreenParts> {
  name: StateName;
  /** Segments with a colon are parameters. */
  url: string;
  /** Depth in the tree of screens. Together with the order of the table it tells the way back. */
  level: number;
  /** May be shown while nobody is logged in. */
  nonRestrictive?: boolean;
  /** Decides itself what the back button does. */
  customExit?: boolean;
  /** False: built anew at every entry. Otherwise kept while the user works below it. */
  cache?: boolean;
  /** Defaults of the parameters that do not stand in the path. */
  params?: ScreenParams;
}

export interface ScreenChange {
  from?: ScreenState;
  /** The parameters of the screen that is left. */
  fromParams: ScreenParams;
  to: ScreenState;
  params: ScreenParams;
  direction: Direction;
  animated: boolean;
}
