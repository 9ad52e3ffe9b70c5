import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { DBObjectStoreIndex } from 'core/utils/storage/database/adapter/DBObjectStoreIndex';

/** A table of records of one data class. */
export class DBObjectStore extends Model {
  name = '';
  /** Type id of the class of the records. */
  type?: number = undefined;
  index?: DBObjectStoreIndex[] = undefined;

  constructor(parameters?: Partial<DBObjectStore>, serialized?: boolean) {
    super(SerializerMapping.DBObjectStore);
    this.construct(parameters, serialized);
  }
}

/** The stores of one database by name, in the order in which their tables are made. */
export type DBObjectStores = Record<string, DBObjectStore>;
