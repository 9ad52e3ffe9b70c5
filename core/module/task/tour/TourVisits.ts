import { Injectable, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { ForeignTag } from 'core/module/task/tour/ForeignTag';
import { TourAdvice } from 'core/module/task/tour/TourAdvice';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourEnd } from 'core/module/task/tour/TourEnd';
import { TourJobs } from 'core/module/task/tour/TourJobs';
import { TourMessages } from 'core/module/task/tour/TourMessages';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourPointCaseDAO } from 'core/module/task/tour/TourPointCaseDAO';
import { TourPointDAO } from 'core/module/task/tour/TourPointDAO';
import type { TourService } from 'core/module/task/tour/TourService';
import { TourSpeedometer } from 'core/module/task/tour/TourSpeedometer';
import { WorkTimeTrackService } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackService';
import { ZoneTimeTrackService } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackService';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Log } from 'core/utils/log/Log';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** Decides what a scan means for the walk that goes on, and does all that follows from a visit. */
@Injectable({ providedIn: 'root' })
export class TourVisits {
  private readonly advice = inject(TourAdvice);
  private readonly beacons = inject(BeaconScanner);
  private readonly end = inject(TourEnd);
  private readonly foreignTags = inject(ForeignTag);
  private readonly geoFences = inject(GeoFenceScanner);
  private readonly hooks = inject(HookService);
  private readonly jobs = inject(TourJobs);
  private readonly log = inject(Log);
  private readonly messages = inject(TourMessages);
  private readonly speedometer = inject(TourSpeedometer);
  private readonly status = inject(HardwareStatus);
  private readonly tourPointCases = inject(TourPointCaseDAO);
  private readonly tourPoints = inject(TourPointDAO);
  private readonly workTime = inject(WorkTimeTrackService);
  private readonly zoneTime = inject(ZoneTimeTrackService);

  handle(run: TourService, checkpoint: CheckPoint, position?: Position): void {
    const tourCase = run.oTourCase;
    if (!tourCase) return;
    const isTag = checkpoint instanceof Tag;
    const match = tourCase.getNextTourPointCaseByCheckpointId(checkpoint.id);
    if (!match) {
      // Beacons and geofences report again and again, as long as the guard stays near them.
      if (isTag) this.handleOther(run, tourCase, checkpoint);
      return;
    }
    tourCase.withinRange = undefined;
    if (!match.canBeVisited) {
      if (isTag) this.messages.wrongOrder(tourCase, match);
      else tourCase.withinRange = match;
    } else if (!this.isTooEarly(tourCase, match, isTag)) {
      if (checkpoint instanceof CircularGeoFence) match.visitedPosition = position;
      this.visit(run, tourCase, match, checkpoint);
    }
  }

  /** Nothing is left to be visited at this tag: the guard wants its jobs once more, or it belongs to no point. */
  private handleOther(run: TourService, tourCase: TourCase, { id, classifier = '' }: Tag): void {
    const visited = tourCase.getVisitedTourPointCaseByCheckpointId(id);
    if (!visited) {
      const isAwaited = () => run.oTourCase === tourCase;
      this.foreignTags
        .handle(classifier, isAwaited)
        .catch((error: unknown) => void this.log.error('A tag on tour is not explained', error));
      return;
    }
    tourCase.currentTourPointCase = visited;
    run.enterSiteOf(visited);
    this.jobs.jump(run.place, visited);
    this.messages.scannedBefore(visited);
  }

  /** The last point of some tours has to wait for their minimum time. A beacon or geofence is told so only once. */
  private isTooEarly(tourCase: TourCase, match: TourPointCase, isTag: boolean): boolean {
    tourCase.updateDuration(); // in the background the time of the walk may have stood still
    const { task, speedometer, tourPointCases = [] } = this.speedometer.update(tourCase);
    const isLast = tourPointCases.length === tourCase.visitedTourPointCasesLength + 1;
    if (!task?.targetTime.min.forceUser || speedometer.minExceeded !== false || !isLast) return false;
    if (isTag || !match.blockedByMinDuration) this.messages.tooEarly();
    match.blockedByMinDuration = true;
    return true;
  }

  /** What fails on the way must keep neither the visit nor the rest from being done. */
  private visit(run: TourService, tourCase: TourCase, match: TourPointCase, scanned: CheckPoint): void {
    const checkpoint = match.tourPoint!.checkpoint!;
    const warn = (error: unknown) => void this.log.error('A step after a scan on tour failed', error);
    const attempt = <T>(step: () => T): T | undefined => {
      try {
        return step();
      } catch (error) {
        warn(error);
        return undefined;
      }
    };

    const isLooking = this.status.view.active; // the signal of a geofence brings the app to the front
    attempt(() => this.notifyOfSignal(scanned));
    attempt(() => this.checkReplacement(match));
    const request = this.tourPointCases.markCaseAsVisited(tourCase, match);
    attempt(() => this.hooks.execute(this.hooks.HOOK.TOUR_POINT_CASE_VISITED, match));
    run.enterSiteOf(match);
    attempt(() => this.workTime.manageByCheckPoint(checkpoint));
    attempt(() => this.zoneTime.manageByCheckPoint(checkpoint));
    if (tourCase.isCompleted()) this.end.forget(tourCase);
    attempt(() => run.fnCtrlScanListener?.(match));
    const isLedAway = attempt(() => this.jobs.jump(run.place, match));
    this.tell(request, tourCase, match, { isLooking, isLedAway }).catch(warn);
    if (scanned instanceof CircularGeoFence && !tourCase.getNextTourPointCaseByCheckpointId(scanned.id)) {
      this.geoFences.removeFence(scanned).catch(warn);
    }
  }

  private notifyOfSignal(scanned: CheckPoint): void {
    if (scanned instanceof Beacon) this.beacons.notifyUser(scanned);
    else if (scanned instanceof CircularGeoFence) this.geoFences.notifyUser(scanned);
  }

  /** A scan proves that a checkpoint is there again, a photo that it is not. */
  private checkReplacement({ scanReplacementImage, tourPoint }: TourPointCase): void {
    if (scanReplacementImage) {
      this.hooks.execute(this.hooks.HOOK.SCAN_REPLACEMENT);
    } else if (tourPoint?.checkpoint?.markedForReplacement) {
      this.tourPoints
        .markAsWorking(tourPoint)
        .catch((error: unknown) => void this.log.error('A checkpoint stays marked as unavailable', error));
    }
  }

  /** When it is safe, so that it still holds after a restart. */
  private async tell(
    request: Promise<RequestTicket>,
    tourCase: TourCase,
    match: TourPointCase,
    { isLooking, isLedAway }: { isLooking: boolean; isLedAway?: boolean },
  ): Promise<void> {
    if ((await request).isStored()) this.messages.visited(tourCase, match, isLooking);
    // The tour screen tells of the end when the guard comes back from the jobs.
    if (!isLedAway) await this.tellCompletion(tourCase);
  }

  private async tellCompletion(tourCase: TourCase): Promise<void> {
    if (!this.messages.claimCompletion(tourCase)) return;
    const { sec = 0, informUser } = tourCase.task?.targetTime.min ?? {};
    if (informUser && tourCase.speedometer.minExceeded === false) await this.advice.warn('TOUR_TIME_UNDERCUT', sec);
    this.messages.completed();
  }
}
