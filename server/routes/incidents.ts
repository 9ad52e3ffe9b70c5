import { byId, type Company } from 'server/company/Company';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Fields } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import { resultSet } from 'server/http/resultSet';
import type { Route } from 'server/http/Route';
import { createFormCase, createdForm, dataAddress } from 'server/routes/formCases';
import { visibleZone } from 'server/routes/visibleZone';

export const incidentRoutes: Route[] = [
  { method: 'GET', path: 'incidents/result', handle: listIncidents },
  { method: 'GET', path: 'incidents/mostOccurrenceTypes', handle: countTypes },
  { method: 'POST', path: 'incidents', handle: report },
  { method: 'POST', path: 'incident/:incidentId/files', handle: addFile },
];

/** Those of a site, the latest first. */
function listIncidents({ company, user, query }: Call) {
  const zoneId = Number(/^tree\|=\|zone:(\d+)$/.exec(query.text('query') ?? '')?.[1]);
  if (!user.zoneIds.includes(zoneId)) throw new Refusal('NOT_ALLOWED');
  const incidents = company.incidents
    .filter((incident) => incident.zoneId === zoneId)
    .sort((a, b) => b.created.localeCompare(a.created));
  return incidentSet(company, query, incidents);
}

export function incidentSet(company: Company, query: Fields, incidents: Company['incidents']) {
  const records = incidents.map(
    ({ id, amount, notes, created, userId, occurrenceTypeId, scannableId = null, zoneId, files }) => ({
      id,
      amount,
      text: notes,
      created,
      files: files.map((photo) => ({ url: dataAddress(photo) })),
      entities: {
        user_id: userId,
        occurrence_type_id: occurrenceTypeId,
        scannable_id: scannableId,
        zone_id: zoneId,
        customer_id: byId(company.zones, zoneId).customerId,
      },
    }),
  );
  return resultSet(query, records, {
    user_id: company.users.map(person),
    occurrence_type_id: company.incidentTypes,
    scannable_id: company.checkpoints.map(({ id, name }) => ({ id, name })),
    zone_id: company.zones.map(({ id, name }) => ({ id, name })),
    customer_id: company.customers,
  });
}

function countTypes({ company, user, query }: Call) {
  const zoneId = query.number('zoneId');
  if (!zoneId || !user.zoneIds.includes(zoneId)) throw new Refusal('NOT_ALLOWED');
  return company.incidentTypes
    .map(({ id, translated_name }) => ({
      id,
      translated_name,
      amount: company.incidents.filter((one) => one.zoneId === zoneId && one.occurrenceTypeId === id).length,
    }))
    .filter(({ amount }) => amount);
}

function report(call: Call) {
  const { company, user, body, time } = call;
  const zone = visibleZone(call, body.number('zoneId'));
  const formCase = createFormCase(call);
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
    position: body.record('position'),
    formCase,
    files: [],
  });
  return { id, createId: id, formCase: createdForm(formCase) };
}

function addFile(call: Call): null {
  const incident = byId(call.company.incidents, call.id('incidentId'));
  if (incident.userId !== call.user.id) throw new Refusal('NOT_ALLOWED');
  incident.files.push(Fields.needed('file', call.files.at(0)));
  return null;
}
