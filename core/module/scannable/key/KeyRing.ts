import type { KeyHolder, KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { Scannable } from 'core/module/scannable/Scannable';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Several keys of a site under one tag. */
export class KeyRing extends Scannable {
  /** Where a record names them so; `children` is what is read. */
  keys?: KeyRecord[];
  keyNumber?: string;
  user?: KeyHolder;
  type?: string;
  /** The keys on the ring. */
  children?: KeyRecord[];
  /** As for a key, and for all keys on the ring. */
  trackLocation?: boolean;
  transferable?: boolean;

  constructor(parameters?: Partial<KeyRing>, serialized?: boolean) {
    super(SerializerMapping.KeyRing);
    this.construct(parameters, serialized);
  }
}
