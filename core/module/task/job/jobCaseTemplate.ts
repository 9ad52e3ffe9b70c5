import type { FormField } from 'core/module/task/form/field/FormField';
import { FormFieldChoice } from 'core/module/task/form/field/FormFieldChoice';
import { FormFieldImage } from 'core/module/task/form/field/FormFieldImage';
import { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import { FormFieldSignature } from 'core/module/task/form/field/FormFieldSignature';
import type { FormCase } from 'core/module/task/form/FormCase';
import type { FormCaseRecord, FormFieldCaseRecord } from 'core/module/task/form/FormCaseRecord';
import type { PreviousJobCase } from 'core/module/task/job/JobRecord';
import { User } from 'core/module/user/User';

type Answer = NonNullable<FormFieldCaseRecord['options']>[number];

/** An earlier form in the shape of an open one. Fields that were deleted since are left out. */
export function formCaseRecord({ created, entities }: PreviousJobCase, fields: readonly FormField[]): FormCaseRecord {
  const { formCase, user } = entities;
  const entries = (formCase.formFieldCases ?? []).flatMap((one): FormFieldCaseRecord[] => {
    const { id: formfieldCaseId, formfield_id, type, value } = one;
    const field = fields.find(({ id }) => id === formfield_id);
    if (!field) return [];
    const entry = { id: formfield_id, formfieldCaseId, type };
    if (field instanceof FormFieldChoice) return [{ ...entry, options: placeAnswers(field, [value || []].flat()) }];
    return [{ ...entry, value: Array.isArray(value) ? undefined : value }];
  });
  return {
    created,
    user: user && new User({ id: user.id, firstName: user.firstName, lastName: user.lastName }),
    formFieldCases: entries,
  };
}

/** A text that is no fixed answer stands in the first free one in the user's own words; one too many is dropped. */
function placeAnswers({ options }: FormFieldChoice, texts: readonly (string | number)[]): Answer[] {
  const answers: Answer[] = options.map((option) =>
    option instanceof FormFieldOption
      ? { id: option.id, type: 'simple', value: option.name }
      : { id: option.id, type: 'textOption' },
  );
  for (const text of texts) {
    const answer =
      answers.find(({ type, value }) => type === 'simple' && value === text) ??
      answers.find(({ type, checked }) => type === 'textOption' && !checked);
    if (answer) Object.assign(answer, { checked: true, value: String(text) });
  }
  return answers;
}

/** What a new form may take over: never a signature, and pictures only where the form allows it. */
export function makeTemplate(formCase: FormCase, jobCaseId: number): FormCase {
  formCase.templateId = jobCaseId;
  for (const fieldCase of formCase.fieldCases ?? []) {
    const { field } = fieldCase;
    const isKept = field instanceof FormFieldImage ? formCase.form?.allowCaseImageTakeover : true;
    if (field instanceof FormFieldSignature || !isKept) fieldCase.value = undefined;
    else fieldCase.templateId = fieldCase.id;
    fieldCase.id = undefined;
  }
  return formCase;
}
