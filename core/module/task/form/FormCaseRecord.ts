import type { FormFieldRecord, FormRecord } from 'core/module/task/form/FormRecord';
import type { User } from 'core/module/user/User';

export interface FormFieldCaseRecord extends Omit<FormFieldRecord, 'options'> {
  /** `id` is that of the field. */
  formfieldCaseId?: number;
  value?: string | number | null;
  /** In the order of the form's options. `value` is the text of the answer. */
  options?: { id?: string; type?: string; value?: string; checked?: boolean }[];
}

/** A form that was filled in, as the server sends it, with the form itself. */
export interface FormCaseRecord extends Omit<FormRecord, 'id' | 'formFields'> {
  id?: number;
  form_id?: number;
  created?: string;
  user?: User;
  formFieldCases?: FormFieldCaseRecord[];
}
