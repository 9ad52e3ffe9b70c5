import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export const PieceKind = { ROOT: 'r', MODEL: 'm' } as const;

/** One row of the stored session: a slice, or one model that slices link to by its hash. */
export class SessionPiece extends Model {
  /** The slice that wrote the row first. */
  type = '';
  path: (typeof PieceKind)[keyof typeof PieceKind] = PieceKind.ROOT;
  data?: unknown = undefined;

  constructor(parameters?: Partial<SessionPiece>, serialized?: boolean) {
    super(SerializerMapping.SessionPiece);
    this.construct(parameters, serialized);
  }
}
