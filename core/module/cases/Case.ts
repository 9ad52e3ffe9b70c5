import type { CaseJob } from 'core/module/cases/CaseJob';
import { unixSeconds } from 'core/module/cases/unixSeconds';
import type { Change } from 'core/module/changes/Change';
import type { Comment } from 'core/module/comments/Comment';
import type { File } from 'core/module/file/File';
import type { Incident } from 'core/module/incident/Incident';
import { Status, StatusValue } from 'core/module/status/Status';
import type { Person } from 'core/module/user/Person';
import { Model } from 'core/utils/model/Model';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';

/** Where in the company a case belongs. */
export interface Assignment {
  type: string;
  id: number;
  name: string;
}

/** A piece of work with its jobs, kept by the portal. */
export class Case extends Model {
  id?: number;
  name?: string;
  description?: string;
  created?: string;
  /** In seconds, as `lastChangeUnix`. */
  createdUnix?: number;
  lastChange?: string;
  lastChangeUnix?: number;
  /** Shown as "#4711". */
  number?: number;
  author?: Person;
  /** Who works on it. */
  owner?: Person;
  status?: StatusValue;
  jobs?: CaseJob[];
  /** These are loaded when somebody wants to see them. */
  incidents?: Incident[];
  comments?: Comment[];
  files?: File[];
  assignment?: Assignment[];
  changes?: Change[];
  finishedJobs?: number;

  constructor(parameters?: Partial<Case>, serialized?: boolean) {
    super(SerializerMapping.Case);
    this.construct(parameters, serialized);
  }

  /** To be called when a job has changed its status. */
  update(): void {
    this.finishedJobs = this.jobs?.filter(({ status }) => status === Status.FINISHED).length ?? 0;
  }

  protected override setup(): void {
    this.createdUnix = unixSeconds(this.created);
    this.lastChangeUnix = unixSeconds(this.lastChange);
    this.update();
  }
}
