/*
 * Holds the data of one job and derives the Unix times from the two text dates, so that these need
 * not be parsed by each reader.
 */
import type { Case } from 'core/module/cases/Case';
import { unixSeconds } from 'core/module/cases/unixSeconds';
import type { Comment } from 'core/module/comments/Comment';
import type { File } from 'core/module/file/File';
import type { StatusValue } from 'core/module/status/Status';
import type { Person } from 'core/module/user/Person';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** One task of a case. */
export class CaseJob extends Model {
  id?: number;
  /**
   * Points back to the parent. CaseDAO needs it for the job's route and to update the case after a
   * change of the job.
   */
  case?: Case;
  created?: string;
  createdUnix?: number;
  /** A day, "2024-05-06". */
  dueDate?: string;
  lastChange?: string;
  lastChangeUnix?: number;
  /** These two are loaded when somebody wants to see them. */
  comments?: Comment[];
  files?: File[];
  name?: string;
  description?: string;
  author?: Person;
  owner?: Person;
  status?: StatusValue;

  constructor(parameters?: Partial<CaseJob>, serialized?: boolean) {
    super(SerializerMapping.CaseJob);
    // Called after super() has returned, since field declarations of a subclass can reset values
    // that the base constructor has set.
    this.construct(parameters, serialized);
  }

  protected override setup(): void {
    this.createdUnix = unixSeconds(this.created);
    this.lastChangeUnix = unixSeconds(this.lastChange);
  }
}
