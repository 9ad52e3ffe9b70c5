import { Injectable, inject } from '@angular/core';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import { JobCase } from 'core/module/task/job/JobCase';
import { JobCaseListManager } from 'core/module/task/job/JobCaseListManager';
import type { JobCaseRecord } from 'core/module/task/job/JobRecord';
import { User } from 'core/module/user/User';
import type { Zone } from 'core/module/zone/Zone';
import { dayjs } from 'core/utils/helpers/dayjs';
import { DAO } from 'core/utils/http/DAO';

/** Jobs that are carried out with a form. */
@Injectable({ providedIn: 'root' })
export class JobCaseDAO extends DAO {
  private readonly formCases = inject(FormCaseDAO);
  private readonly lists = inject(JobCaseListManager);

  /** Puts the open forms of a site, whose jobs, checkpoints and tours are mapped, beside their jobs. */
  mapJobCasesOfZone(zone: Zone, { jobcases }: { jobcases?: JobCaseRecord[] }): void {
    if (!jobcases?.length) return;
    const cases = jobcases.map(({ id, job, zoneId, created, formCase, user }) => {
      const jobCase = new JobCase({
        id,
        parent: { id: zoneId },
        editTimestamp: dayjs.utc(created).toISOString(),
        formCase: this.formCases.map(formCase),
        user: user && new User({ id: user.id, firstName: user.firstName, lastName: user.lastName }),
      });
      return { jobCase, job };
    });
    this.lists.addOfZone(cases, zone);
  }
}
