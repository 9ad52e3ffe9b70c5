/*
 * Holds one line of the log as a model that is filled from the passed fields.
 */
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export class LogEntry extends Model {
  timestamp!: string;
  log = '';

  constructor(parameters?: Partial<LogEntry>, serialized?: boolean) {
    super(SerializerMapping.LogEntry);
    // Runs after the field initialisers, so `log = ''` cannot overwrite a text that was passed in.
    this.construct(parameters, serialized);
  }
}
