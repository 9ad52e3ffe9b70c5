/*
 * Carries unfinished work from a stored session into storages of its own: unsent changes, a
 * written incident and an open job form. Each is filed under the id of the session's user, so a
 * session without one yields nothing. The session is read as stored data, and objects are rebuilt
 * just where the work to be kept needs them.
 */
import { Injectable, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import { IncidentDraftStorage } from 'core/module/incident/IncidentDraftStorage';
import { IncidentExit } from 'core/module/incident/IncidentExit';
import type { JobCase } from 'core/module/task/job/JobCase';
import { JobFormDraftStorage } from 'core/module/task/job/JobFormDraftStorage';
import type { User } from 'core/module/user/User';
import type { Zone } from 'core/module/zone/Zone';
import { LeftChangesStorage } from 'core/utils/http/LeftChangesStorage';
import { Serializer } from 'core/utils/storage/Serializer';
import type { SessionPool } from 'core/utils/storage/session/Session';

interface StoredSession {
  user?: Pick<User, 'id'>;
  zone?: Pick<Zone, 'id' | '_cases'>;
  unsent?: object[];
}

/** Saves what a session that is not restored would take with it. */
@Injectable({ providedIn: 'root' })
export class OpenWork {
  private readonly incidents = inject(IncidentExit);
  private readonly serializer = inject(Serializer);

  keep(session: SessionPool, changedAt: number): void {
    const { user, zone, unsent } = session as StoredSession;
    // Compares with undefined, so that an id of 0 would still count as a user.
    if (user?.id === undefined) return;
    if (unsent?.length) new LeftChangesStorage(user.id).set(unsent);

    // Without a zone or without cases both are undefined, and the steps below are skipped.
    const { incident, jobcase } = zone?._cases ?? {};
    if (incident) this.keepIncident(this.serializer.inject(incident) as Incident, user.id, zone?.id, changedAt);
    if (jobcase) this.keepForm(jobcase as JobCase, user.id, changedAt);
  }

  private keepIncident(incident: Incident, userId: number, siteId: number | undefined, changedAt: number): void {
    if (this.incidents.isWritten(incident)) new IncidentDraftStorage(userId).keep(incident, siteId, changedAt);
  }

  /** Only the form is built again: the job would bring its whole site to life. */
  private keepForm(jobCase: JobCase, userId: number, changedAt: number): void {
    const formCase = this.serializer.deserialize(jobCase.formCase) as JobCase['formCase'];
    // The spread makes a new object: the job's stored fields go along as they are, and the rebuilt
    // form replaces the stored one.
    new JobFormDraftStorage(userId).keep({ ...jobCase, formCase } as JobCase, changedAt);
  }
}
