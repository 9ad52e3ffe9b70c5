/*
 * Makes the part of a request that tells of a form's fields and their answers. `fieldBody` joins
 * the definition of a field with what `valueBody` says of its value, and choices go through
 * `answerBody` option by option. Saying nothing about a value differs from clearing it, so keys
 * are left out rather than set to undefined.
 */
import type { FormField } from 'core/module/task/form/field/FormField';
import { FormFieldImage } from 'core/module/task/form/field/FormFieldImage';
import { FormFieldLabel } from 'core/module/task/form/field/FormFieldLabel';
import { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import { typeOfField } from 'core/module/task/form/field/fieldTypes';
import type { FormFieldCase } from 'core/module/task/form/FormFieldCase';
import type { FormFieldOptionCase } from 'core/module/task/form/FormFieldOptionCase';
import { Image } from 'core/utils/camera/Image';

interface AnswerBody {
  id?: string;
  type: 'simple' | 'textOption';
  checked: boolean;
  value?: string;
}

/** A field as it is sent. Without any of the last four nothing is said about its value. */
export interface FormFieldBody {
  id?: number;
  name?: string;
  description?: string;
  required?: boolean;
  type?: string;
  formfieldCaseId?: number;
  /** Null clears it. */
  value?: string | number | null;
  /** The picture follows as a file. */
  uploaded?: false;
  /** The server has the picture, with an earlier form. */
  copyFromFormFieldCaseId?: number;
  options?: AnswerBody[];
}

/** The part of a request's body that a form makes. */
export interface FormBody {
  formId?: number;
  copyFromJobCaseId?: number;
  formFields: FormFieldBody[];
}

/**
 * Expects the case that belongs to this field; FormCaseDAO pairs them and skips pictures already
 * handed to an upload.
 */
export function fieldBody(field: FormField, fieldCase: FormFieldCase): FormFieldBody {
  const { id, name, description, required } = field;
  return {
    id,
    name,
    description,
    required,
    ...(!(field instanceof FormFieldLabel) && { type: typeOfField(field) }),
    ...(fieldCase.id !== undefined && { formfieldCaseId: fieldCase.id }),
    ...valueBody(field, fieldCase),
  };
}

function valueBody(field: FormField, { value, templateId }: FormFieldCase): Partial<FormFieldBody> {
  // Only null and undefined stop here: null gives `{ value: null }`, undefined gives `{}`, while 0
  // and an empty text go on and are sent.
  if (value === undefined || value === null) return value === null ? { value } : {};
  if (Array.isArray(value)) return { options: value.map(answerBody) };
  if (!(value instanceof Image)) return field instanceof FormFieldImage ? {} : { value };
  // Comes before the template, so a new photo wins over the one that would be copied.
  if (value.path) return { uploaded: false };
  // A picture without a path came from elsewhere; without a template there is nothing to tell of
  // it.
  return templateId !== undefined ? { copyFromFormFieldCaseId: templateId } : {};
}

function answerBody({ value, fieldOption }: FormFieldOptionCase): AnswerBody {
  const id = fieldOption?.id;
  if (fieldOption instanceof FormFieldOption) {
    return { id, type: 'simple', checked: value === true, value: fieldOption.name };
  }
  // "Leak" gives checked true with that value; an empty text or undefined gives checked false
  // without a value.
  const text = typeof value === 'string' && value ? value : undefined;
  return { id, type: 'textOption', checked: !!text, ...(text && { value: text }) };
}
