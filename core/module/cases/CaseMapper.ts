/*
 * Turns the records of the server, from lists as well as events, into Case and CaseJob objects.
 * mapCase() maps its jobs through mapCaseJob(), which is also used alone for job events. The
 * server's `editor` becomes `owner`, and `title` becomes `name`.
 */
import { Injectable, inject } from '@angular/core';
import { Case } from 'core/module/cases/Case';
import { CaseJob } from 'core/module/cases/CaseJob';
import type { CaseJobRecord, CaseRecord } from 'core/module/cases/CaseRecord';
import { Status, type StatusValue } from 'core/module/status/Status';
import { StatusMapper } from 'core/module/status/StatusMapper';
import { personOf } from 'core/module/user/Person';

/**
 * For `status_id`; a number that is not listed counts as not started.
 */
const statusById: Readonly<Record<number, StatusValue | undefined>> = {
  1: Status.FINISHED,
  50: Status.STARTED,
  70: Status.PAUSED,
};

@Injectable({ providedIn: 'root' })
export class CaseMapper {
  private readonly statuses = inject(StatusMapper);

  mapCase(record: CaseRecord): Case {
    const { id, description, created, lastChange, title, caseNumber, creator, editor, status, groups, jobs } = record;
    const mapped = new Case({
      id,
      description,
      created,
      lastChange: lastChange ?? undefined,
      name: title,
      number: caseNumber,
      author: creator && personOf(creator),
      owner: editor ? personOf(editor) : undefined,
      status: this.statuses.map(status),
      assignment: groups,
    });
    // A job takes the case as its parent, so the case must exist first. update() follows when the
    // jobs are in place.
    mapped.jobs = jobs?.map((job) => this.mapCaseJob(mapped, job));
    mapped.update();
    return mapped;
  }

  /**
   * A numeric `status_id` wins over `status`: 70 gives paused, 2 gives not started, and null falls
   * back to `status`. From `dueDate` the part before the "T" is kept.
   */
  mapCaseJob(parent: Case, record: CaseJobRecord): CaseJob {
    const { id, description, created, lastChange, title, status, status_id, dueDate, creator } = record;
    // A null `editor` falls back to `owner` just like a missing one.
    const editor = record.editor ?? record.owner;
    return new CaseJob({
      id,
      description,
      created,
      lastChange: lastChange ?? undefined,
      case: parent,
      name: title,
      status: typeof status_id === 'number' ? (statusById[status_id] ?? Status.NOT_STARTED) : this.statuses.map(status),
      dueDate: dueDate?.split('T')[0],
      author: creator && personOf(creator),
      owner: editor ? personOf(editor) : undefined,
    });
  }
}
