/*
 * Links the server's type names with the field classes, in both directions, through one table.
 * FormDAO goes from name to class when it reads a form, and `fieldBody` goes back from class to
 * name when it sends one.
 */
import type { FormField } from 'core/module/task/form/field/FormField';
import { FormFieldDate } from 'core/module/task/form/field/FormFieldDate';
import { FormFieldImage } from 'core/module/task/form/field/FormFieldImage';
import { FormFieldLabel } from 'core/module/task/form/field/FormFieldLabel';
import { FormFieldMultipleChoice } from 'core/module/task/form/field/FormFieldMultipleChoice';
import { FormFieldNumber } from 'core/module/task/form/field/FormFieldNumber';
import { FormFieldSignature } from 'core/module/task/form/field/FormFieldSignature';
import { FormFieldSingleChoice } from 'core/module/task/form/field/FormFieldSingleChoice';
import { FormFieldString } from 'core/module/task/form/field/FormFieldString';
import { FormFieldTime } from 'core/module/task/form/field/FormFieldTime';

/**
 * Names only what all fields share; options reach the choice fields through the spread in
 * `mapField`.
 */
type FieldClass = new (parameters: Pick<FormField, 'id' | 'name' | 'required' | 'description'>) => FormField;

/** By the type that the server gives a field. */
const FIELDS: Readonly<Record<string, FieldClass | undefined>> = {
  Date: FormFieldDate,
  Image: FormFieldImage,
  Label: FormFieldLabel,
  Number: FormFieldNumber,
  Signature: FormFieldSignature,
  String: FormFieldString,
  Time: FormFieldTime,
  Checkbox: FormFieldMultipleChoice,
  List: FormFieldSingleChoice,
};

export function classOfType(type: string): FieldClass | undefined {
  // A plain lookup would also find inherited members: "toString" would give a function instead of
  // undefined.
  return Object.hasOwn(FIELDS, type) ? FIELDS[type] : undefined;
}

export function typeOfField(field: FormField): string | undefined {
  // The first match wins, so an entry whose class extended another entry's class would have to
  // stand before it.
  return Object.keys(FIELDS).find((type) => field instanceof FIELDS[type]!);
}
