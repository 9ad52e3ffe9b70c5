import { FormField } from 'core/module/task/form/field/FormField';
import type { FormFieldOption } from 'core/module/task/form/field/FormFieldOption';
import type { FormFieldTextOption } from 'core/module/task/form/field/FormFieldTextOption';

/** Base of the fields in which one or several options are chosen. Answers find their option by its place in the list. */
export abstract class FormFieldChoice extends FormField {
  options: (FormFieldOption | FormFieldTextOption)[] = [];
}
