import type { AccessCard } from 'core/module/scannable/AccessCard';
import { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** A tag on a wall, which the guard holds his phone to. */
export class Tag extends CheckPoint {
  /** Set when it is somebody's identity card as well. */
  accessCard?: AccessCard;

  constructor(parameters?: Partial<Tag>, serialized?: boolean) {
    super(SerializerMapping.Tag);
    this.construct(parameters, serialized);
  }
}
