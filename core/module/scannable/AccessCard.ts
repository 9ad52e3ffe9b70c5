import { Scannable } from 'core/module/scannable/Scannable';
import type { UserRecord } from 'core/module/user/UserRecord';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** The identity card of a user. */
export class AccessCard extends Scannable {
  /** The owner, as the server tells of him. */
  user?: UserRecord;

  constructor(parameters?: Partial<AccessCard>, serialized?: boolean) {
    super(SerializerMapping.AccessCard);
    this.construct(parameters, serialized);
  }
}
