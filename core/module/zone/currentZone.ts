import type { Zone } from 'core/module/zone/Zone';
import { service } from 'core/utils/service';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/** The site that the user works on, for whoever cannot import its DAO. */
export function currentZone(): Zone | undefined {
  return service(CURRENT_ZONE).getCurrent() as Zone | undefined;
}
