import { byId, type Company } from 'server/company/Company';
import type { Key, KeyCase } from 'server/company/keys';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';

export const keyRoutes: Route[] = [
  { method: 'GET', path: 'keys', permission: 'app.keys', handle: listKeys },
  { method: 'POST', path: 'keycases', handle: take },
  { method: 'PUT', path: 'keycases', handle: handBack },
  { method: 'PUT', path: 'key/:keyId', permission: 'app.admin', handle: linkTag },
];

/** Who has the key right now. */
function openCase(company: Company, keyId: number): KeyCase | undefined {
  return company.keyCases.find((one) => one.keyId === keyId && !one.returned);
}

/** With its holder, and the keys that hang on it. */
export function keyRecord(company: Company, { zoneId: _zoneId, ringId: _ringId, ...key }: Key): object {
  const held = openCase(company, key.id);
  const children = company.keys.filter(({ ringId }) => ringId === key.id).map((one) => keyRecord(company, one));
  const { id, firstName, lastName } = held ? person(byId(company.users, held.userId)) : {};
  return {
    ...key,
    user: held && { id, firstName, lastName, date: held.taken.slice(0, 19), notes: held.notes },
    ...(children.length && { children }),
  };
}

/** Keys on a ring stand below it. */
export function keyRecords(company: Company, keys: Key[]): object[] {
  return keys.filter(({ ringId }) => !ringId).map((key) => keyRecord(company, key));
}

export function visibleKey({ company, user }: Call, id: number): Key {
  const key = byId(company.keys, id);
  if (!user.zoneIds.includes(key.zoneId)) throw new Refusal('NOT_ALLOWED');
  return key;
}

/** Customers, their buildings, and there the keys by their ids. */
function listKeys({ company, user }: Call) {
  const keys = company.keys.filter(({ zoneId }) => user.zoneIds.includes(zoneId));
  const customers = company.customers.map((customer) => ({
    ...customer,
    type: 'customer',
    children: company.zones
      .filter(({ id, customerId }) => customerId === customer.id && user.zoneIds.includes(id))
      .map(({ id, name, gpsSettings }) => ({
        id,
        name,
        type: 'building',
        caseWithGPS: gpsSettings.key,
        children: keys
          .filter(({ zoneId, ringId }) => zoneId === id && !ringId)
          .map((key) => ({ id: key.id, name: key.name, type: key.type })),
      })),
  }));
  const branch = { id: 2, name: 'Kassel', type: 'branch', children: customers };
  return {
    client: { id: company.id, name: company.name, type: 'company', children: [branch] },
    keys: keyRecords(company, keys),
  };
}

/** From its place, or out of the hand of a colleague. Who has it already has missed the answer. */
function take(call: Call): null {
  const { company, user, body, time } = call;
  const ringId = body.number('keyRingId');
  const ids = [...(ringId === undefined ? [] : [ringId]), ...body.numbers('keyId')];
  for (const { id: keyId } of ids.map((id) => visibleKey(call, id))) {
    const held = openCase(company, keyId);
    if (held?.userId === user.id) continue;
    if (held) held.returned = time;
    const position = body.record('position');
    company.keyCases.push({ id: company.createId(), keyId, userId: user.id, taken: time, position });
  }
  return null;
}

/** A ring comes back with its keys. Nobody can give back what he does not have. */
function handBack(call: Call): null {
  const { company, user, body, time } = call;
  const key = visibleKey(call, Fields.needed('keyId', body.number('keyId')));
  const name = body.text('externalReceiver');
  const receiver = name
    ? { name, notes: body.text('closeNotes'), signature: Fields.needed('signature', body.text('signature')) }
    : undefined;
  for (const { id } of [key, ...company.keys.filter(({ ringId }) => ringId === key.id)]) {
    const held = openCase(company, id);
    if (held?.userId === user.id) Object.assign(held, { returned: time, receiver });
  }
  return null;
}

/** An empty id takes the tag off. */
function linkTag(call: Call): null {
  const { company, body } = call;
  const key = visibleKey(call, call.id('keyId'));
  const identifier = body.text('identifier') || undefined;
  if (identifier && isTaken(company, identifier, key)) throw new Refusal('DUPLICATE');
  key.identifier = identifier;
  return null;
}

/** Whether something else than its new owner has this tag. */
export function isTaken({ checkpoints, keys, users }: Company, tagId: string, owner: object): boolean {
  const isOnOther = [...keys, ...checkpoints].some((one) => one !== owner && one.identifier === tagId);
  return isOnOther || users.some(({ authCardTagId }) => authCardTagId === tagId);
}
