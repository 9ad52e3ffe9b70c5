import { MalformedException } from 'core/utils/errors/$error';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';
import { valueAt } from 'core/utils/storage/paths';
import type { SessionPool } from 'core/utils/storage/session/Session';
import type { StateParams } from 'core/utils/storage/session/StateParams';

/** The screen to which a stored session returns. Fails when the session lacks what that screen needs. */
export function restorableScreen(pool: SessionPool): string {
  const states = service(StateService);
  const screen = latestScreen(pool)?.name;
  const demand = (path: string, failure: string) => {
    if ((valueAt(pool, path) ?? null) === null) throw new MalformedException(failure);
  };

  if (!screen || !states.isLoggedIn(screen)) throw new MalformedException('state missing');
  for (const path of ['device', 'user.id', 'token.key']) demand(path, 'user missing');
  if (states.isChildStateOf(State.ZONE, screen)) demand('zone.id', 'zone missing');
  if (states.isChildStateOf(State.ZONE_TOUR, screen)) demand('zone._cases.tourcase.task.id', 'tour missing');
  return screen;
}

export function latestScreen(pool: SessionPool): StateParams | null {
  const entered = Object.values((pool['state'] ?? {}) as Record<string, StateParams | null>);
  let latest: StateParams | null = null;
  for (const screen of entered) if (screen && (!latest || screen.timestamp > latest.timestamp)) latest = screen;
  return latest;
}
