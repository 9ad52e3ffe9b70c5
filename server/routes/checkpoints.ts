import type { Checkpoint } from 'server/company/checkpoints';
import { byId, type Company } from 'server/company/Company';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { keyRecord, visibleKey } from 'server/routes/keys';

export const checkpointRoutes: Route[] = [
  { method: 'GET', path: 'scannables', handle: findScannables },
  { method: 'POST', path: 'checkpointcases', handle: scan },
  { method: 'PUT', path: 'checkpoint/:checkpointId', handle: markForReplacement },
];

export function scannable(company: Company, checkpoint: Checkpoint) {
  const { zoneId, markedForReplacement, ...record } = checkpoint;
  const zone = byId(company.zones, zoneId);
  const site = { id: zone.id, name: zone.name };
  return {
    ...record,
    customer: { ...byId(company.customers, zone.customerId), zone: site },
    zone: site,
    hasJobs: company.jobs.some((job) => job.checkpointId === checkpoint.id),
    caseWithGPS: zone.gpsSettings.scan,
    ...(markedForReplacement && {
      markedForReplacement: {
        user: person(byId(company.users, markedForReplacement.userId)),
        created: markedForReplacement.created,
        remarks: markedForReplacement.remarks,
      },
    }),
  };
}

/** The checkpoint with this id, if the user is assigned to its site. */
function visibleCheckpoint({ company, user }: Call, identifier: string): Checkpoint {
  const checkpoint = company.checkpoints.find((one) => one.identifier === identifier);
  if (!checkpoint) throw new Refusal('REQUESTED_NOT_FOUND');
  if (!user.zoneIds.includes(checkpoint.zoneId)) throw new Refusal('NOT_ALLOWED');
  return checkpoint;
}

/** All of one type at the user's sites, or whatever has the given id. */
function findScannables(call: Call) {
  const { company, user, query } = call;
  const identifier = query.text('identifier');
  if (identifier === undefined) {
    const type = query.text('type');
    return company.checkpoints
      .filter((one) => user.zoneIds.includes(one.zoneId) && (!type || one.type === type))
      .map((one) => scannable(company, one));
  }
  const cardOwner = company.users.find((one) => identifier && one.authCardTagId === identifier);
  if (cardOwner) return { id: cardOwner.id, identifier, authCard: { user: person(cardOwner) } };
  const key = company.keys.find((one) => identifier && one.identifier === identifier);
  if (key) return keyRecord(company, visibleKey(call, key.id));
  return scannable(company, visibleCheckpoint(call, identifier));
}

function scan(call: Call): { createId: number } {
  const checkpoint = visibleCheckpoint(call, Fields.needed('identifier', call.body.text('identifier')));
  const id = call.company.createId();
  call.company.scans.push({
    id,
    userId: call.user.id,
    checkpointId: checkpoint.id,
    time: call.time,
    position: call.body.record('position'),
  });
  return { createId: id };
}

/** It can't be scanned any more, or is there again. */
function markForReplacement(call: Call): null {
  const { company, user, body, time } = call;
  const checkpoint = byId(company.checkpoints, call.id('checkpointId'));
  if (!user.zoneIds.includes(checkpoint.zoneId)) throw new Refusal('NOT_ALLOWED');
  Fields.needed('markedForReplacement', body.text('markedForReplacement'));
  const mark = { userId: user.id, created: time, remarks: body.text('notes') ?? '' };
  checkpoint.markedForReplacement = body.flag('markedForReplacement') ? mark : undefined;
  return null;
}
