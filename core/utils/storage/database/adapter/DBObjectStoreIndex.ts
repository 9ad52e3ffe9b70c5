import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A value of the records that filters can ask for; it has a column of its own. */
export class DBObjectStoreIndex extends Model {
  name = '';
  /** Where the value lies in the record; by default under its name. */
  path = '';
  /** Tells the reader that no two records share the value; the database does not check it. */
  unique = false;

  constructor(parameters?: Partial<DBObjectStoreIndex>, serialized?: boolean) {
    super(SerializerMapping.DBObjectStoreIndex);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.path ||= this.name;
  }
}
