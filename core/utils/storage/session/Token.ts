import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** The server's session token, exactly as the server sent it. A secret: never in a log, a row or a report. */
export class Token extends Model {
  key = '';

  constructor(parameters?: Partial<Token>, serialized?: boolean) {
    super(SerializerMapping.Token);
    this.construct(parameters, serialized);
  }
}
