import { byId } from 'server/company/Company';
import type { Call } from 'server/http/Call';
import { Refusal } from 'server/http/Refusal';

/** The site with this id, if the user is assigned to it. */
export function visibleZone({ company, user }: Call, id: number | undefined) {
  const zone = byId(company.zones, id);
  if (!user.zoneIds.includes(zone.id)) throw new Refusal('NOT_ALLOWED');
  return zone;
}
