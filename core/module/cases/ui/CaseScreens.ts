/*
 * Finds the case or job that the route parameters name, and navigates to the screens of cases and
 * jobs. Both directions depend on the current zone: with one, the lookup is limited to its cases
 * and navigation goes to the zone's variant of a screen. Nothing is cached here, so each call
 * reads the zone and the parameters afresh.
 */
import { Injectable, inject } from '@angular/core';
import type { Case } from 'core/module/cases/Case';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import type { CaseJob } from 'core/module/cases/CaseJob';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import * as _ from 'core/utils/_';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';

interface CaseParams {
  caseId?: number | string;
  jobId?: number | string;
}

/** The screens of cases stand twice in the app: below the site that the user is at, with its cases only, and alone. */
@Injectable({ providedIn: 'root' })
export class CaseScreens {
  private readonly dao = inject(CaseDAO);
  private readonly states = inject(StateService);
  private readonly zones = inject(ZoneDAO);

  get cases(): Case[] | undefined {
    const zone = this.zones.getCurrent();
    return zone ? this.dao.getZoneCases(zone) : this.dao.getCases();
  }

  /** That of the screen shown. */
  findCase(): Case | undefined {
    const caseId = _.parseInt(this.states.getParams<CaseParams>().caseId);
    return this.cases?.find(({ id }) => id === caseId);
  }

  /**
   * The job is sought only within the case that the route names, so both ids have to match.
   */
  findJob(): CaseJob | undefined {
    const jobId = _.parseInt(this.states.getParams<CaseParams>().jobId);
    return this.findCase()?.jobs?.find(({ id }) => id === jobId);
  }

  openCase({ id: caseId }: Case): void {
    this.go(State.CASE, State.ZONE_CASE, { caseId });
  }

  openJob({ id: jobId, case: parent }: CaseJob): void {
    this.go(State.CASE_JOB, State.ZONE_CASE_JOB, { caseId: parent?.id, jobId });
  }

  /**
   * Zone 7 and case 3 lead to the zone's screen with `{ caseId: 3, zoneId: 7 }`. The comparison is
   * with `undefined`, so an id of 0 would still count as a zone.
   */
  private go(screen: string, screenOfZone: string, params: CaseParams): void {
    const zoneId = this.zones.getCurrent()?.id;
    void (zoneId === undefined
      ? this.states.go(screen, { ...params })
      : this.states.go(screenOfZone, { ...params, zoneId }));
  }
}
