import type { FormField } from 'core/module/task/form/field/FormField';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What is to be filled in for a job or an incident. */
export class Form extends Model {
  id?: number;
  name?: string;
  description?: string;
  fields?: FormField[];
  /** An earlier one can be taken as a template, with its pictures or without. */
  allowCaseTakeover?: boolean;
  allowCaseImageTakeover?: boolean;

  constructor(parameters?: Partial<Form>, serialized?: boolean) {
    super(SerializerMapping.Form);
    this.construct(parameters, serialized);
  }
}
