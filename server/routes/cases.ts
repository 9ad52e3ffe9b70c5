import type { Case } from 'server/company/cases';
import { byId, type Company } from 'server/company/Company';
import { person } from 'server/company/users';
import type { Route } from 'server/http/Route';

export const caseRoutes: Route[] = [
  {
    method: 'GET',
    path: 'cases',
    module: 'case_system',
    handle: ({ company, user }) =>
      company.cases.filter(({ editorId }) => editorId === user.id).map((one) => caseRecord(company, one)),
  },
];

function caseRecord(company: Company, { zoneId, jobs, comments: _comments, ...rest }: Case) {
  const zone = byId(company.zones, zoneId);
  const customer = byId(company.customers, zone.customerId);
  return {
    ...people(company, rest),
    groups: [
      { id: customer.id, name: customer.name, type: 'customer' },
      { id: zone.id, name: zone.name, type: 'zone' },
    ],
    jobs: jobs.map(({ comments: _jobComments, ...job }) => people(company, job)),
  };
}

/** Names creator and editor in place of their ids. */
function people<T extends { creatorId: number; editorId?: number }>(company: Company, record: T) {
  const { creatorId, editorId, ...rest } = record;
  return {
    ...rest,
    creator: person(byId(company.users, creatorId)),
    ...(editorId && { editor: person(byId(company.users, editorId)) }),
  };
}
