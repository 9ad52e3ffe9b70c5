import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** What the server asks of a password. The names are the server's; 0 or nothing asks for nothing. */
export class PasswordRule extends Model {
  id?: number;
  min_length?: number;
  require_number?: number;
  require_capital?: number;
  require_lower?: number;
  require_special?: number;

  constructor(parameters?: Partial<PasswordRule>, serialized?: boolean) {
    super(SerializerMapping.PasswordRule);
    this.construct(parameters, serialized);
  }
}
