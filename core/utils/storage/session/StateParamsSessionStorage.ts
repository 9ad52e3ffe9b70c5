import { Injectable } from '@angular/core';
import { omit } from 'es-toolkit';
import type { ScreenParams } from 'core/utils/navigation/ScreenState';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';
import { latestScreen } from 'core/utils/storage/session/restorableScreen';
import { SessionManager } from 'core/utils/storage/session/SessionManager';
import { StateParams } from 'core/utils/storage/session/StateParams';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';
import { LOG } from 'core/utils/tokens/LOG';

/** What was saved for a screen: a record that holds its parameters, or for the screens of a zone the bare parameters. */
export interface SavedScreen {
  params?: ScreenParams;
  [parameter: string]: unknown;
}

/** The screens the user has entered, with their parameters. Those of a zone's screens lie in the zone. */
@Injectable({ providedIn: 'root' })
export class StateParamsSessionStorage extends SessionManager<Record<string, StateParams>> {
  constructor() {
    super('state');
  }

  saveState(name: string, params?: ScreenParams): void {
    this.save(name, params).catch((error: unknown) => void service(LOG).warn(`Screen ${name} not saved`, error));
  }

  loadState(name: string): SavedScreen | undefined {
    if (!isZoneScreen(name)) return this.get(name);
    return service(CURRENT_ZONE).getCurrent()?._state?.[name];
  }

  /**
   * Gives a screen that is shown again what was saved for it. From then on these parameters are the saved ones, as after
   * `saveState`: what the screen changes in them is there at the next return, too.
   */
  resumeState(name: string, params: ScreenParams): void {
    if (isZoneScreen(name)) {
      const held = service(CURRENT_ZONE).getCurrent()?._state;
      if (held?.[name]) held[name] = Object.assign(params, held[name]);
    } else {
      const record = this.get<StateParams>(name);
      if (record) record.params = storable(name, Object.assign(params, record.params));
    }
    // A restored session leads to the latest one. A scan may have led past this one, or here from another site.
    const isLatest = latestScreen({ state: this.get() })?.name === name;
    if (!isLatest && service(StateService).isLoggedIn(name)) this.saveState(name, params);
  }

  private async save(name: string, params?: ScreenParams): Promise<void> {
    const timestamp = this.nextTimestamp();
    if (!isZoneScreen(name))
      return this.set(new StateParams({ name, params: storable(name, params), timestamp }), name);

    const zones = service(CURRENT_ZONE);
    const zone = zones.getCurrent();
    if (!zone) return;
    zone._state = { ...zone._state, [name]: params };
    await Promise.all([zones.update(`_state.${name}`), this.set(new StateParams({ name, timestamp }), name)]);
  }

  /** A restored session leads to the newest one: none is older than the one before it, whatever the clock does. */
  private nextTimestamp(): string {
    const entered = Object.values(this.get() ?? {}).map((screen) => Date.parse(screen?.timestamp) || 0);
    return new Date(Math.max(Date.now(), ...entered.map((time) => time + 1))).toISOString();
  }
}

function isZoneScreen(name: string): boolean {
  return service(StateService).isChildStateOf(State.ZONE, name);
}

/** The user of the offline mode comes with the password, and who knows the id of a card can log in with it. */
const NEVER_STORED: Partial<Record<string, string[]>> = {
  [State.OFFLINE_MODE]: ['user'],
  [State.ADMIN_USERS]: ['users'],
  [State.ADMIN_ASSIGN_CHECKPOINT_TO_USER]: ['user'],
  [State.ADMIN_KEYS]: ['keys'], // no secret, but all keys of the company: the phone has them already
};

function storable(name: string, params?: ScreenParams): ScreenParams | undefined {
  const left = NEVER_STORED[name];
  return left && params ? omit(params, left) : params;
}
