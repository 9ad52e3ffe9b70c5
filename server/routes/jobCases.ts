import { byId, type Company } from 'server/company/Company';
import type { FormCase, JobCase } from 'server/company/jobCases';
import { person } from 'server/company/users';
import type { Call } from 'server/http/Call';
import { Refusal } from 'server/http/Refusal';
import { resultSet } from 'server/http/resultSet';
import type { Route } from 'server/http/Route';
import { createFormCase, createdForm, fieldCaseOf, fillFormCase, valueOf } from 'server/routes/formCases';

export const jobCaseRoutes: Route[] = [
  { method: 'GET', path: 'jobcases/result', handle: listOfForm },
  { method: 'POST', path: 'jobcase/:jobId/start', handle: (call) => create(call, 'open') },
  { method: 'POST', path: 'jobcase/:jobId/done', handle: (call) => create(call, 'done') },
  { method: 'POST', path: 'jobcase/:jobId/undone', handle: (call) => create(call, 'undone') },
  { method: 'PUT', path: 'jobcase/:jobCaseId', handle: (call) => change(call, 'open') },
  { method: 'PUT', path: 'jobcase/:jobCaseId/done', handle: (call) => change(call, 'done') },
  { method: 'PUT', path: 'jobcase/:jobCaseId/undone', handle: abort },
];

/** An open form as its site lists it, with all that the phone needs to go on with it. */
export function openJobCase(company: Company, { id, jobId, userId, zoneId, created, formCase }: JobCase) {
  const job = byId(company.jobs, jobId);
  const { formFields, id: form_id, ...form } = byId(company.forms, formCase!.formId);
  return {
    id,
    job: { id: jobId, name: job.name },
    zoneId,
    created,
    user: person(byId(company.users, userId)),
    formCase: {
      ...form,
      id: formCase!.id,
      form_id,
      created,
      formFieldCases: formFields.map((field) => {
        const { id: formfieldCaseId, options, ...entry } = fieldCaseOf(formCase!, field.id);
        return { ...field, formfieldCaseId, value: valueOf(entry), ...(options && { options }) };
      }),
    },
  };
}

/** What was entered in a form before, the latest first. */
function listOfForm({ company, user, query }: Call) {
  const formId = Number(/^form\|=\|(\d+)$/.exec(query.text('query') ?? '')?.[1]);
  const earlier = company.jobCases
    .filter(({ formCase, zoneId }) => formCase?.formId === formId && user.zoneIds.includes(zoneId))
    .sort((a, b) => b.created.localeCompare(a.created));
  const entries = earlier.map(({ id, created, formCase, userId, zoneId }) => ({
    id,
    created,
    entities: { form_case_id: formCase!.id, user_id: userId, zone_id: zoneId },
  }));
  return resultSet(query, entries, {
    form_case_id: earlier.map(({ formCase }) => listedFormCase(company, formCase!)),
    user_id: company.users.map(person),
    zone_id: company.zones.map(({ id, name }) => ({ id, name })),
  });
}

/** In lists the answers of a choice are their texts. */
function listedFormCase(company: Company, formCase: FormCase) {
  const { formFields } = byId(company.forms, formCase.formId);
  return {
    id: formCase.id,
    formFieldCases: formCase.fields.map(({ options, ...entry }) => {
      const { type } = byId(formFields, entry.fieldId);
      const chosen = options?.filter(({ checked }) => checked).map(({ value }) => value);
      const value = type === 'List' ? chosen?.[0] : (chosen ?? valueOf(entry));
      return { id: entry.id, formfield_id: entry.fieldId, type, value };
    }),
  };
}

function create(call: Call, status: JobCase['status']) {
  const { company, user, body, time } = call;
  const job = byId(company.jobs, call.id('jobId'));
  if (!user.zoneIds.includes(job.zoneId)) throw new Refusal('NOT_ALLOWED');
  if (status === 'open' && !body.number('formId')) throw new Refusal('INVALID_REQUEST', 'formId');
  const jobCase: JobCase = {
    id: company.createId(),
    jobId: job.id,
    userId: user.id,
    zoneId: job.zoneId,
    checkpointId: body.number('checkpointId'),
    tourId: body.number('tourId'),
    tourpointId: body.number('tourpointId'),
    status,
    created: time,
    reason: body.text('reason'),
    notes: body.text('notes'),
    position: body.record('position'),
    formCase: createFormCase(call),
    copiedFrom: body.number('copyFromJobCaseId'),
  };
  company.jobCases.push(jobCase);
  return { id: jobCase.id, formCase: createdForm(jobCase.formCase) };
}

function visibleJobCase(call: Call): JobCase {
  const jobCase = byId(call.company.jobCases, call.id('jobCaseId'));
  if (!call.user.zoneIds.includes(jobCase.zoneId)) throw new Refusal('NOT_ALLOWED');
  return jobCase;
}

/** A phone that missed the answer may finish it again; otherwise a submitted form stays as it is. */
function change(call: Call, status: 'open' | 'done'): null {
  const jobCase = visibleJobCase(call);
  if (!jobCase.formCase || (jobCase.status !== 'open' && jobCase.status !== status)) throw new Refusal('NOT_ALLOWED');
  fillFormCase(call, jobCase.formCase);
  jobCase.status = status;
  jobCase.copiedFrom = call.body.number('copyFromJobCaseId') ?? jobCase.copiedFrom;
  return null;
}

function abort(call: Call): null {
  const jobCase = visibleJobCase(call);
  if (jobCase.status === 'done') throw new Refusal('NOT_ALLOWED');
  Object.assign(jobCase, { status: 'undone', reason: call.body.text('reason'), notes: call.body.text('notes') });
  return null;
}
