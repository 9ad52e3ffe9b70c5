import { Injectable, inject } from '@angular/core';
import { Case } from 'core/module/cases/Case';
import { CaseBroker, CaseJobRecord, CaseRecord } from 'core/module/cases/CaseBroker';
import { CaseJob } from 'core/module/cases/CaseJob';
import { CaseList, CaseSessionStorage } from 'core/module/cases/CaseSessionStorage';
import { Status, StatusValue } from 'core/module/status/Status';
import { StatusMapper } from 'core/module/status/StatusMapper';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';

const statusById: Readonly<Record<number, StatusValue | undefined>> = {
  1: Status.FINISHED,
  50: Status.STARTED,
  70: Status.PAUSED,
};

@Injectable({ providedIn: 'root' })
export class CaseDAO extends DAO {
  private readonly broker = inject(CaseBroker);
  private readonly hooks = inject(HookService);
  private readonly session = inject(CaseSessionStorage);
  private readonly statuses = inject(StatusMapper);

  /** The user's cases; nothing before the first fetch. */
  getCases(): CaseList | undefined {
    return this.session.get();
  }

  async fetchCases(canceller?: PromiseLike<unknown>): Promise<CaseList> {
    const records = (await this.broker.fetchCases(canceller)) ?? [];
    void this.session.set(records.map((record) => this.mapCase(record)));
    const cases = this.session.get()!;
    cases.created = Date.now();
    this.hooks.execute(this.hooks.HOOK.CASES_UPDATED);
    return cases;
  }

  mapCase(record: CaseRecord): Case {
    const { title, caseNumber, creator, editor, status, groups, jobs, ...others } = record;
    const mapped = new Case({
      ...others,
      name: title,
      number: caseNumber,
      author: creator,
      owner: editor,
      status: this.statuses.map(status),
      assignment: groups,
    });
    mapped.jobs = jobs?.map((job) => this.mapCaseJob(mapped, job));
    mapped.update();
    return mapped;
  }

  mapCaseJob(parent: Case, record: CaseJobRecord): CaseJob {
    const { title, status, status_id, dueDate, creator, editor, owner, ...others } = record;
    return new CaseJob({
      ...others,
      case: parent,
      name: title,
      status: status_id === undefined ? this.statuses.map(status) : (statusById[status_id] ?? Status.NOT_STARTED),
      dueDate: dueDate?.split('T')[0],
      author: creator,
      owner: editor ?? owner,
    });
  }
}
