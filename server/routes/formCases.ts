import { byId } from 'server/company/Company';
import type { Form, FormField } from 'server/company/forms';
import type { FieldCase, FormCase } from 'server/company/jobCases';
import type { Call } from 'server/http/Call';
import { Fields, isRecord } from 'server/http/Fields';
import { Refusal } from 'server/http/Refusal';
import type { Route } from 'server/http/Route';
import type { Upload } from 'server/http/Upload';

/** Forms, and what was entered in them for a job or an incident. */
export const formRoutes: Route[] = [
  { method: 'GET', path: 'form/:formId', handle: getForm },
  { method: 'POST', path: 'formcase/:formCaseId/formfieldcase/:fieldCaseId/image', handle: addPhoto },
];

function getForm(call: Call): Form {
  return byId(call.company.forms, call.id('formId'));
}

/** Of a body with a form in it. */
export function createFormCase(call: Call): FormCase | undefined {
  const { company, body } = call;
  const formId = body.number('formId');
  if (!formId) return undefined;
  const { formFields } = byId(company.forms, formId);
  const fields = formFields.map(({ id }) => ({ id: company.createId(), fieldId: id }));
  const formCase: FormCase = { id: company.createId(), formId, fields };
  fillFormCase(call, formCase);
  return formCase;
}

/** What the phone has to know of it: its photos follow. */
export function createdForm(formCase: FormCase | undefined) {
  if (!formCase) return undefined;
  const formFieldCases = formCase.fields.map(({ id, fieldId }) => ({ formfieldId: fieldId, formfieldCaseId: id }));
  return { id: formCase.id, formFieldCases };
}

/** Takes over what the body says of each field. Of what it does not mention, the form keeps what it has. */
export function fillFormCase(call: Call, formCase: FormCase): void {
  const { body } = call;
  if (body.number('formId') !== formCase.formId) throw new Refusal('INVALID_REQUEST', 'formId');
  const entries = body.all['formFields'];
  if (!Array.isArray(entries) || !entries.every(isRecord)) throw new Refusal('INVALID_REQUEST', 'formFields');
  for (const entry of entries) {
    const given = new Fields(entry);
    const fieldCase = fieldCaseOf(formCase, given.number('id'));
    const source = given.number('copyFromFormFieldCaseId');
    if ((given.number('formfieldCaseId') ?? fieldCase.id) !== fieldCase.id) {
      throw new Refusal('INVALID_REQUEST', 'formfieldCaseId');
    }
    if ('options' in entry) fieldCase.options = entry['options'] as FieldCase['options'];
    if (source !== undefined) fieldCase.photo = byId(visibleFieldCases(call), source).photo;
    if (!('value' in entry)) continue;
    fieldCase.value = (entry['value'] ?? undefined) as FieldCase['value'];
    if (entry['value'] === null) fieldCase.photo = undefined;
  }
}

function addPhoto(call: Call): null {
  const { company, user, files } = call;
  const owner = [...company.jobCases, ...company.incidents].find(
    ({ formCase }) => formCase?.id === call.id('formCaseId'),
  );
  if (!owner) throw new Refusal('REQUESTED_NOT_FOUND');
  if (!user.zoneIds.includes(owner.zoneId)) throw new Refusal('NOT_ALLOWED');
  byId(owner.formCase!.fields, call.id('fieldCaseId')).photo = Fields.needed('file', files.at(0));
  return null;
}

function visibleFieldCases({ company, user }: Call): FieldCase[] {
  const visible = company.jobCases.filter(({ zoneId }) => user.zoneIds.includes(zoneId));
  return visible.flatMap(({ formCase }) => formCase?.fields ?? []);
}

export function fieldCaseOf({ fields }: FormCase, fieldId: FormField['id'] | undefined): FieldCase {
  const fieldCase = fields.find((one) => one.fieldId === fieldId);
  if (!fieldCase) throw new Refusal('INVALID_REQUEST', `form field ${fieldId}`);
  return fieldCase;
}

/** A photo comes as data: the portal's files have addresses of their own. */
export function valueOf({ value, photo }: Pick<FieldCase, 'value' | 'photo'>): string | number | undefined {
  return photo ? dataAddress(photo) : value;
}

export function dataAddress({ type, content }: Pick<Upload, 'type' | 'content'>): string {
  return `data:${type};base64,${content.toString('base64')}`;
}
