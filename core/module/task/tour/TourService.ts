import { Injectable, NgZone, inject } from '@angular/core';
import { Beacon } from 'core/module/scannable/checkpoint/beacon/Beacon';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CircularGeoFence } from 'core/module/scannable/checkpoint/geofence/CircularGeoFence';
import { GeoFenceScanner } from 'core/module/scannable/checkpoint/geofence/GeoFenceScanner';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import type { Job } from 'core/module/task/job/Job';
import { TourAdvice } from 'core/module/task/tour/TourAdvice';
import { TourBeacons } from 'core/module/task/tour/TourBeacons';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { TourEnd } from 'core/module/task/tour/TourEnd';
import { TourGeoFences } from 'core/module/task/tour/TourGeoFences';
import { TourJobs, type TourPlace } from 'core/module/task/tour/TourJobs';
import { TourMessages } from 'core/module/task/tour/TourMessages';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourVisits } from 'core/module/task/tour/TourVisits';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { BootstrapPluginWatcher } from 'core/utils/bootstrap/setup/BootstrapPluginWatcher';
import type { Position } from 'core/utils/geolocation/Position';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { UsageRecorder } from 'core/utils/usage/UsageRecorder';

/** The start of a walk is to be in the queue before its first visit. */
const LISTEN_AFTER_MS = 2000;
/** A beacon reports ten times as often. */
const SAME_BEACON_MS = 1000;

/** The walk that goes on right now. Without one nothing is set but the scanners. */
@Injectable({ providedIn: 'root' })
export class TourService {
  oTourCase?: TourCase;
  /** Of the point that was visited last: a tour may lead through several sites. */
  oZone?: Zone;
  aBeaconTPCases?: TourPointCase[];
  aGeoFenceTpCases?: TourPointCase[];
  /** Watches what the phone has to be set up for, whatever screen of the walk is shown. */
  dependencies?: BootstrapPluginWatcher;
  dependenciesResolved?: boolean;
  /** The tour screen hears of each visit. */
  fnCtrlScanListener?: (tourPointCase: TourPointCase) => void;
  readonly beaconScanner = inject(BeaconScanner);
  readonly geoFenceScanner = inject(GeoFenceScanner);
  private readonly advice = inject(TourAdvice);
  private readonly beacons = inject(TourBeacons);
  private readonly end = inject(TourEnd);
  private readonly geoFences = inject(TourGeoFences);
  private readonly hooks = inject(HookService);
  private readonly jobs = inject(TourJobs);
  private readonly messages = inject(TourMessages);
  private readonly ngZone = inject(NgZone);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly tourCases = inject(TourCaseDAO);
  private readonly usage = inject(UsageRecorder);
  private readonly visits = inject(TourVisits);
  private readonly zones = inject(ZoneDAO);
  /** Each is told whether the session ends with the walk. */
  private clean: ((sessionEnds: boolean) => void)[] = [];
  private areBeaconsHeard = false;
  private areGeoFencesWatched = false;

  get place(): TourPlace {
    return { tour: this.oTourCase?.task, zone: this.oZone };
  }

  /** A walk that goes on is not begun anew. */
  init(tourCase: TourCase): void {
    if (this.oTourCase) return;
    this.oTourCase = tourCase;
    this.oZone = this.zones.getCurrent();
    this.enterSiteOf(tourCase.currentTourPointCase);

    const { min, max } = tourCase.task?.targetTime ?? { min: {}, max: {} };
    const foregroundOnly = !min.informUser && !max.informUser;
    const { NFC_SCAN, TICK, TOUR_ENTER } = this.hooks.HOOK;
    this.clean = [
      this.hooks.register(TICK, () => this.advice.count(tourCase), { foregroundOnly }),
      this.hooks.register(NFC_SCAN, (id: string) =>
        this.handleScan(tourCase.getCheckpointByClassifier(id) ?? new Tag({ classifier: id })),
      ),
    ];
    this.collect(tourCase.tourPointCases ?? []);
    this.hooks.execute(TOUR_ENTER, tourCase);
    if (min.sec || max.sec) this.usage.add('TOUR_SPEEDOMETER');
  }

  reset(sessionEnds = false): void {
    this.oTourCase = this.oZone = this.aBeaconTPCases = this.aGeoFenceTpCases = undefined;
    this.dependencies = this.dependenciesResolved = this.fnCtrlScanListener = undefined;
    this.areBeaconsHeard = this.areGeoFencesWatched = false;
    for (const step of this.clean.splice(0)) step(sessionEnds);
    this.hooks.execute(this.hooks.HOOK.TOUR_EXIT);
  }

  /** The walk lives as long as one of its screens is shown, also when the app was killed on it. */
  followScreen(name: string): void {
    const isOnTour = this.states.isChildStateOf(State.ZONE_TOUR, name);
    const current = isOnTour ? this.tourCases.getCurrent() : undefined;
    if (current) this.init(current);
    if (isOnTour || !this.oTourCase) return;
    this.reset();
    void this.tourCases.unsetCurrent();
  }

  handleScan(checkpoint: CheckPoint, position?: Position): void {
    this.visits.handle(this, checkpoint, position);
  }

  /** Tells what comes first; `onlyAsked` when the guard has not scanned but asks. */
  showCorrectOrder(tourPointCase: TourPointCase | undefined, onlyAsked?: boolean): void {
    if (!this.oTourCase || !tourPointCase || tourPointCase.canBeVisited) return;
    this.messages.wrongOrder(this.oTourCase, tourPointCase, onlyAsked);
  }

  /** Also for a walk that does not go on right now. Rejects when the guard gives no reason. */
  async abortCase(tourCase: TourCase): Promise<void> {
    const reason = await this.end.askReason();
    if (this.oTourCase === tourCase) this.reset(); // what he passes on his way out does not count
    this.end.abort(tourCase, reason);
  }

  /** Opens the jobs on the way, with one of them marked. */
  openJobs(job?: Job): void {
    this.jobs.openAll(this.place, job);
  }

  openCheckPointJobs({ id }: CheckPoint): void {
    const { tourPoint } = this.oTourCase?.getVisitedTourPointCaseByCheckpointId(id) ?? {};
    if (tourPoint) this.jobs.openOfPoint(this.place, tourPoint);
  }

  /** Whether the phone is set up for beacons and geofences. What is heard already stays heard. */
  private dependencyStatusChanged(areResolved: boolean): void {
    const tourCase = this.oTourCase;
    if (!tourCase) return;
    this.dependenciesResolved = areResolved;
    if (!areResolved) return;
    setTimeout(() => this.oTourCase === tourCase && this.listen(tourCase), LISTEN_AFTER_MS);
  }

  /** The guard has come to the site of this point. */
  enterSiteOf(tourPointCase: TourPointCase | undefined): void {
    const zone = tourPointCase?.tourPoint?.checkpoint?.parent as Zone | undefined;
    if (zone?.id === undefined || zone.id === this.oZone?.id) return;
    this.oZone = zone;
    this.messages.siteChanged(this.oTourCase!);
  }

  private collect(tourPointCases: TourPointCase[]): void {
    const at = (kind: typeof Beacon | typeof CircularGeoFence) =>
      tourPointCases.filter(({ tourPoint }) => tourPoint?.checkpoint instanceof kind);
    this.aBeaconTPCases = at(Beacon);
    this.aGeoFenceTpCases = at(CircularGeoFence);
    const groups = [
      ...(this.aGeoFenceTpCases.length ? this.geoFenceScanner.getDependencies() : []),
      ...(this.aBeaconTPCases.length ? this.beaconScanner.getDependencies() : []),
    ];
    // Without any, as for a tour with tags only, the phone is ready.
    this.dependencies = new BootstrapPluginWatcher(groups.length ? groups : undefined);
    this.clean.push(this.dependencies.start({ onChange: (areResolved) => this.dependencyStatusChanged(areResolved) }));
  }

  /** Once for each walk, however often the phone is found ready; geofences again after a failure. */
  private listen(tourCase: TourCase): void {
    if (!this.areBeaconsHeard) {
      this.areBeaconsHeard = true;
      const beacons = this.aBeaconTPCases!.map(({ tourPoint }) => tourPoint!.checkpoint as Beacon);
      this.clean.push(this.beacons.borrow(beacons, (beacon) => this.hear(tourCase, beacon)));
    }
    const open = this.aGeoFenceTpCases!.filter(({ visited }) => !visited);
    if (this.areGeoFencesWatched || !open.length) return;
    this.areGeoFencesWatched = true;
    const fences = new Set(open.map(({ tourPoint }) => tourPoint!.checkpoint as CircularGeoFence));
    const onVisit = (fence: CircularGeoFence, position: Position) => this.handleScan(fence, position);
    const isExpected = ({ id }: CircularGeoFence) => !!tourCase.getNextTourPointCaseByCheckpointId(id)?.canBeVisited;
    const onFailure = () => void (this.areGeoFencesWatched = this.oTourCase !== tourCase && this.areGeoFencesWatched);
    this.clean.push(this.geoFences.watch([...fences], { onVisit, isExpected, onFailure }));
  }

  /** Outside of Angular's zone: the screens are refreshed only when it may count. */
  private hear(tourCase: TourCase, beacon: Beacon): void {
    if (!tourCase.getNextTourPointCaseByCheckpointId(beacon.id)) return;
    if (this.time.tempLock(`tour beacon ${beacon.id}`, SAME_BEACON_MS)) return;
    this.ngZone.run(() => this.handleScan(beacon));
  }
}

/** Start-up step. The run itself is made for the first walk. */
export function startTours(): void {
  const [hooks, states] = [service(HookService), service(StateService)];
  let run: TourService | undefined;
  service(Screens).success.subscribe(({ to }) => {
    if (states.isChildStateOf(State.ZONE_TOUR, to.name)) run ??= service(TourService);
    run?.followScreen(to.name);
  });
  hooks.register(hooks.HOOK.RESET_APP, () => run?.oTourCase && run.reset(true));
}
