/*
 * Finds, scans and looks after checkpoints, which are tags, beacons or circles on the map.
 * findScannables answers what an identifier belongs to, which may also be a key, a card or a
 * beacon not yet in use. Scans and changes first find their checkpoint through visibleCheckpoint
 * or ownCheckpoint, by the identifier or by the id. register moves a beacon from the company's
 * spare ones to the checkpoints, so the order of its checks matters.
 */
import { type Checkpoint, noActions } from 'server/company/checkpoints';
import { byId, type Company } from 'server/company/Company';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import { isTaken, keyRecord, visibleKey } from 'server/routes/keys';
import { visibleZone } from 'server/routes/visibleZone';

/**
 * The route for `change` asks for no permission, because guards may use a part of it; the handler
 * itself checks for "app.admin" before the rest.
 */
export const checkpointRoutes: Route[] = [
  { method: 'GET', path: 'scannables', handle: findScannables },
  { method: 'POST', path: 'checkpointcases', handle: scan },
  { method: 'GET', path: 'checkpoints', permission: 'app.admin', handle: listOfSite },
  { method: 'POST', path: 'checkpoints', permission: 'app.admin', handle: register },
  { method: 'PUT', path: 'checkpoint/:checkpointId', handle: change },
  { method: 'PUT', path: 'checkpoint/:checkpointId/swap', permission: 'app.admin', handle: swapTag },
];

export function scannable(company: Company, checkpoint: Checkpoint) {
  // Both are taken out because they hold bare ids; the record gets the site and the user's name
  // for them.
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
  // An unknown identifier and one at a foreign site are refused differently, so the caller can
  // tell them apart.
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
  // An empty identifier matches no key here, and no card below.
  const key = company.keys.find((one) => identifier && one.identifier === identifier);
  if (key) return keyRecord(company, visibleKey(call, key.id));
  // An iPhone knows a beacon only by its serial number.
  const known = company.checkpoints.find((one) => 'info' in one && one.info.serial === identifier)?.identifier;
  const cardOwner = company.users.find((one) => identifier && one.authCardTagId === identifier);
  const authCard = cardOwner && { user: person(cardOwner) };
  // A card that is also a checkpoint goes on to the end, where the checkpoint is returned with the
  // card's owner beside it.
  if (cardOwner && !company.checkpoints.some((one) => one.identifier === identifier)) {
    return { id: cardOwner.id, identifier, authCard };
  }
  // Has to come before the checkpoints, where a spare beacon would be refused as not found. Once
  // registered, it is no longer in this list and gets past.
  const spare = company.spareBeacons.find(({ mac, serial }) => mac === identifier || serial === identifier);
  if (spare) return { type: 'tag.blb', identifier, info: spare, macAddressKnown: true };
  // `known` turns a serial number into the identifier of its checkpoint; any other identifier is
  // looked up as it is.
  return { ...scannable(company, visibleCheckpoint(call, known ?? identifier)), authCard };
}

function scan(call: Call): { createId: number } {
  // Scanning takes the identifier read from the tag, not the checkpoint's id, and it counts only
  // at the user's own sites.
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

function listOfSite(call: Call) {
  const { company, query } = call;
  // The site is checked before its checkpoints are listed.
  const zone = visibleZone(call, query.number('zoneId'));
  return company.checkpoints.filter(({ zoneId }) => zoneId === zone.id).map((one) => scannable(company, one));
}

/** A tag, a beacon or a place on the map becomes a checkpoint. Cards and tags of keys may be one besides. */
function register(call: Call): { createId: number } {
  const { company, body } = call;
  // Drawn before the checks, since a place has no tag and is named after its id: 57 gives
  // "geofence-57".
  const id = company.createId();
  // A radius is what makes it a place; a tagId sent along is then ignored.
  const isPlace = body.number('radius') !== undefined;
  const identifier = isPlace ? `geofence-${id}` : Fields.needed('tagId', body.text('tagId'));
  const base = {
    id,
    zoneId: visibleZone(call, body.number('zoneId')).id,
    identifier,
    name: Fields.needed('name', body.text('name')),
    description: body.text('description') ?? '',
  };
  // Has to come before the beacon leaves the spare ones below, or a refused request would lose it.
  if (company.checkpoints.some((one) => one.identifier === identifier)) throw new Refusal('DUPLICATE');
  if (body.text('type') === 'tag.blb') {
    // A beacon is registered by its `mac`; its serial number isn't looked up here.
    const info = company.spareBeacons.find(({ mac }) => mac === identifier);
    if (!info) throw new Refusal('REQUESTED_NOT_FOUND');
    // From now on the beacon is found as a checkpoint and can't be registered a second time.
    company.spareBeacons.splice(company.spareBeacons.indexOf(info), 1);
    company.checkpoints.push({ ...base, type: 'tag.blb', info, signalThreshold: null, actions: noActions });
  } else if (isPlace) {
    // circle throws when a number is missing, before anything is added to the list.
    company.checkpoints.push({ ...base, type: 'tag.gps', ...circle(body) });
  } else {
    company.checkpoints.push({ ...base, type: 'object.tag.nfc' });
  }
  return { createId: id };
}

/** Every guard may tell that a checkpoint is gone, or there again. Only a supervisor moves it or tunes its signal. */
function change(call: Call): null {
  const { user, body } = call;
  const checkpoint = ownCheckpoint(call);
  // That the field was sent decides, not its value: a mark is taken back by the same way. Anything
  // else in the request is ignored then.
  if (body.text('markedForReplacement') !== undefined) {
    markForReplacement(call, checkpoint);
    return null;
  }
  if (!user.permissions.includes('app.admin')) throw new Refusal('NOT_ALLOWED');
  if (checkpoint.type === 'tag.gps') Object.assign(checkpoint, circle(body));
  else if (checkpoint.type === 'tag.blb' && 'signalThreshold' in body.all) {
    // The field has to be sent, but where it holds no number the threshold becomes null, as for a
    // new beacon. Without the field the request is refused.
    checkpoint.signalThreshold = body.number('signalThreshold') ?? null;
  } else throw new Refusal('INVALID_REQUEST');
  return null;
}

/** It can't be scanned any more, or is there again. */
export function markForReplacement({ user, body, time }: Call, checkpoint: Checkpoint): void {
  const mark = { userId: user.id, created: time, remarks: body.text('notes') ?? '' };
  // Marking again replaces user, time and remarks. Without the flag the mark is cleared, and
  // scannable then leaves it out.
  checkpoint.markedForReplacement = body.flag('markedForReplacement') ? mark : undefined;
}

function swapTag(call: Call): null {
  const checkpoint = ownCheckpoint(call);
  const tagId = Fields.needed('tagId', call.body.text('tagId'));
  if (isTaken(call.company, tagId, checkpoint)) throw new Refusal('DUPLICATE');
  // The checkpoint keeps its id, so earlier scans and its jobs still belong to it. With the new
  // tag the mark is settled and goes.
  Object.assign(checkpoint, { identifier: tagId, markedForReplacement: undefined });
  return null;
}

function ownCheckpoint(call: Call): Checkpoint {
  const checkpoint = byId(call.company.checkpoints, call.id('checkpointId'));
  // The zone it returns isn't needed; the call is here because it can refuse the request.
  visibleZone(call, checkpoint.zoneId);
  return checkpoint;
}

/**
 * All three are needed each time, so a place can't be moved by sending its latitude alone.
 */
function circle(body: Fields) {
  const needed = (name: string) => Fields.needed(name, body.number(name));
  return { latitude: needed('latitude'), longitude: needed('longitude'), radius: needed('radius') };
}
