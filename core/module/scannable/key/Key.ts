import type { KeyHolder, KeyParent } from 'core/module/scannable/key/KeyRecord';
import { Scannable } from 'core/module/scannable/Scannable';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A key of a site, known by its tag. */
export class Key extends Scannable {
  /** As it is stamped on the key. */
  keyNumber?: string;
  user?: KeyHolder;
  type?: string;
  /** Its ring, or what stands above it in the tree. */
  parent?: KeyParent;
  /** Its hand-overs are sent with the position. */
  trackLocation?: boolean;
  /** It may be handed to a person outside of the company. */
  transferable?: boolean;

  constructor(parameters?: Partial<Key>, serialized?: boolean) {
    super(SerializerMapping.Key);
    this.construct(parameters, serialized);
  }
}
