import { byId } from 'server/company/Company';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';

export const incidentRoutes: Route[] = [
  { method: 'POST', path: 'incidents', handle: report },
  { method: 'POST', path: 'incident/:incidentId/files', handle: addFile },
];

function report({ company, user, body, time }: Call): { id: number; createId: number } {
  const zone = byId(company.zones, body.number('zoneId'));
  if (!user.zoneIds.includes(zone.id)) throw new Refusal('NOT_ALLOWED');
  const id = company.createId();
  company.incidents.push({
    id,
    zoneId: zone.id,
    userId: user.id,
    occurrenceTypeId: byId(company.incidentTypes, body.number('occurrenceTypeId')).id,
    amount: body.number('amount') ?? 1,
    notes: body.text('notes') ?? '',
    created: body.text('date') ?? time,
    scannableId: body.number('scannableId'),
    tourId: body.number('tourId'),
    tourpointId: body.number('tourpointId'),
    files: [],
  });
  return { id, createId: id };
}

function addFile(call: Call): null {
  const incident = byId(call.company.incidents, call.id('incidentId'));
  if (incident.userId !== call.user.id) throw new Refusal('NOT_ALLOWED');
  incident.files.push(Fields.needed('file', call.files.at(0)));
  return null;
}
