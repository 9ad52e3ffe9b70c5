import { Scannable } from 'core/module/scannable/Scannable';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A tag that was read without a login. */
export class OfflineScan extends Scannable {
  /** When it was read. */
  timestamp!: string;
  /** Done: the server has it, or has refused it. */
  synced = false;
  syncing = false;
  /** Why the server has refused it. */
  failed?: 'NOT_FOUND' | 'NOT_ALLOWED';

  constructor(parameters?: Partial<OfflineScan>, serialized?: boolean) {
    super(SerializerMapping.OfflineScan);
    this.construct(parameters, serialized);
  }
}
