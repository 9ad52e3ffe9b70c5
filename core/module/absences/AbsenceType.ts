import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

export const AbsenceCategory = { ILLNESS: 'ILLNESS', VACATION: 'VACATION', OTHER: 'OTHER' } as const;

/** A reason to be away, as the company names it. */
export class AbsenceType extends Model {
  id?: number;
  name?: string;
  paid?: boolean;
  active?: boolean;
  /** Of the text on its label. */
  color?: string;
  backgroundColor?: string;
  requiresApproval?: boolean;
  category?: keyof typeof AbsenceCategory;

  constructor(parameters?: Partial<AbsenceType>, serialized?: boolean) {
    super(SerializerMapping.AbsenceType);
    this.construct(parameters, serialized);
  }
}
