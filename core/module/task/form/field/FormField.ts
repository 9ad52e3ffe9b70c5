import { Model } from 'core/utils/model/Model';

/** Base of the fields of a form. The class tells what can be entered. */
export abstract class FormField extends Model {
  id?: number;
  name?: string;
  required?: boolean;
  description?: string;
}
