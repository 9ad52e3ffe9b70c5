import type { Case } from 'core/module/cases/Case';
import { unixSeconds } from 'core/module/cases/unixSeconds';
import type { StatusValue } from 'core/module/status/Status';
import type { User } from 'core/module/user/User';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One task of a case. */
export class CaseJob extends Model {
  id?: number;
  case?: Case;
  created?: string;
  createdUnix?: number;
  /** A day, "2024-05-06". */
  dueDate?: string;
  lastChange?: string;
  lastChangeUnix?: number;
  name?: string;
  description?: string;
  author?: Partial<User>;
  owner?: Partial<User>;
  status?: StatusValue;

  constructor(parameters?: Partial<CaseJob>, serialized?: boolean) {
    super(SerializerMapping.CaseJob);
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.createdUnix = unixSeconds(this.created);
    this.lastChangeUnix = unixSeconds(this.lastChange);
  }
}
