import { Injectable, inject } from '@angular/core';
import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import { Job } from 'core/module/task/job/Job';
import type { Task } from 'core/module/task/Task';
import { TourService } from 'core/module/task/tour/TourService';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { ZoneService } from 'core/module/zone/ZoneService';
import * as _ from 'core/utils/_';
import { SelectEntry } from 'core/utils/forms/select/SelectEntry';
import { SelectServiceModal } from 'core/utils/forms/select/SelectServiceModal';
import { AsyncActionLocker } from 'core/utils/loading/AsyncActionLocker';
import { ModalService } from 'core/utils/modal/ModalService';
import { ScreenExit } from 'core/utils/navigation/ScreenExit';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';

/** Leads from a task that is shown somewhere else to the place where it can be done. */
@Injectable({ providedIn: 'root' })
export class JumpToTaskService {
  private readonly exit = inject(ScreenExit);
  private readonly locker = inject(AsyncActionLocker);
  private readonly modals = inject(ModalService);
  private readonly select = inject(SelectServiceModal);
  private readonly sites = inject(ZoneService);
  private readonly states = inject(StateService);
  private readonly tours = inject(TourService);
  private readonly zones = inject(ZoneDAO);

  /** The dialogs stay open for a user who does not want to leave. */
  jump(task: Task): void {
    if (!this.states.isLoggedIn()) this.modals.closeAll();
    else if (this.states.isChildStateOf(State.ZONE_TOUR)) void this.jumpInsideTour(task);
    else void this.jumpToZone(task);
  }

  /** To the jobs of the tour's own sites. */
  private async jumpInsideTour(task: Task): Promise<void> {
    const points = this.tours.oTourCase?.task?.tourpoints ?? [];
    const sites = points.map(({ checkpoint }) => checkpoint?.parent as Zone | undefined);
    const jobs = task instanceof Job ? sites.flatMap((site) => site?.jobs?.tasks ?? []) : [];
    const job = jobs.find(({ id }) => id === task.id);
    if (!job && !this.exit.isOnWalk) return this.jumpToZone(task); // the tour is complete
    if (!(await this.exit.mayLeave({ isOnTour: !!job })) || !job) return;
    this.modals.closeAll();
    this.tours.openJobs(job);
  }

  private async jumpToZone(task: Task): Promise<void> {
    const zone = await this.choose(task.assignment.zones).catch(() => undefined);
    if (!zone || !(await this.exit.mayLeave({ siteId: zone.id }))) return;
    this.modals.closeAll();
    const options = { stopProgressOnSuccess: false, showToastOnLostConnection: true };
    const load = (canceller: Promise<void>) => this.zones.get(zone, canceller);
    const opened = await this.locker.load(load, options).catch(() => undefined); // the user has been told
    if (!opened) return;
    if (task instanceof Job) this.sites.openJobs(task);
    else this.sites.openTours(task);
  }

  private async choose(zones: Place[]): Promise<Place | undefined> {
    if (zones.length === 1) return zones[0];
    const entries = zones.map((zone) => new SelectEntry({ id: zone.id, name: zone.name, ref: zone }));
    const chosen = await this.select.showDialog('SWITCH_TO_ZONE', entries, { fixedOrder: true });
    return _.findInstance(entries, chosen)?.ref as Place | undefined;
  }
}
