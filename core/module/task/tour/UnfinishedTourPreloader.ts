/*
 * Takes the case id from the parameters of the screen, loads the zone, looks the case up among the
 * zone's tour cases and has it resumed.
 */
import { Injectable, inject } from '@angular/core';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { NotFound } from 'core/utils/errors/$error';
import { ControllerPreloader } from 'core/utils/navigation/ControllerPreloader';

export interface TourParams {
  zoneId?: number;
  tourId?: number;
  /** Of a walk that was interrupted. */
  caseId?: number | null;
}

/** Goes on with an interrupted walk before its screen is shown. */
@Injectable({ providedIn: 'root' })
export class UnfinishedTourPreloader extends ControllerPreloader<TourParams> {
  private readonly tourCases = inject(TourCaseDAO);
  private readonly zones = inject(ZoneDAO);

  protected override async forward(canceller: Promise<void>, { zoneId, caseId }: TourParams): Promise<void> {
    // Null, undefined or zero: there is no walk to resume, and the zone is not loaded.
    if (!caseId) return;
    const { tours } = await this.zones.get({ id: zoneId }, canceller);
    const tourCase = (tours?.cases as TourCase[] | undefined)?.find(({ id }) => id === caseId);
    // A zone without tours or cases ends here just like one that lacks this id, and nothing is
    // resumed.
    if (!tourCase) throw new NotFound('Can not find tourCase in loaded zone!');
    await this.tourCases.resumeCase(tourCase);
  }
}
