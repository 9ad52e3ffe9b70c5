import { Injectable, inject } from '@angular/core';
import type { TimeTrackActions } from 'core/module/timetrack/TimeTrackActions';
import { TimeTrackDAO } from 'core/module/timetrack/TimeTrackDAO';
import type { RunningTimeRecord } from 'core/module/timetrack/TimeTrackRecord';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { ZoneTimeTrackBroker } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackBroker';
import { currentZone } from 'core/module/zone/currentZone';
import type { Zone } from 'core/module/zone/Zone';
import { IsNilException, NotRunning } from 'core/utils/errors/$error';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import type { Model } from 'core/utils/model/Model';
import { service } from 'core/utils/service';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/**
 * The time that a user works on a site: on the one that is named, else on the current one. It changes on the phone at
 * once; the server hears by the queue.
 */
@Injectable({ providedIn: 'root' })
export class ZoneTimeTrackDAO extends TimeTrackDAO {
  private readonly broker = inject(ZoneTimeTrackBroker);
  private readonly unsent = inject(UnsentChanges);

  /** For the screen of a site. */
  clockOf(site?: Zone): TimeTrackActions {
    return {
      start: () => this.start(site),
      stop: () => this.stop(site),
      pause: () => this.pause(site),
      resume: () => this.resume(site),
    };
  }

  isRunning(site: Zone): boolean {
    return !!this.held(site).timeTrack;
  }

  start(site?: Zone): Promise<RequestTicket> {
    const zone = this.held(site);
    zone.timeTrack = new WorkTimeTrack();
    return this.confirm(zone, this.broker.start(zone.id));
  }

  stop(site?: Zone): Promise<RequestTicket> {
    const { zone, track } = this.runningTime(site);
    // The server ends the break together with the time.
    if (track.paused) track.resume();
    track.stop();
    zone.timeTrack = null;
    return this.confirm(zone, this.broker.stop(zone.id));
  }

  pause(site?: Zone): Promise<RequestTicket> {
    const { zone, track } = this.runningTime(site);
    track.pause();
    return this.confirm(zone, this.broker.pause(zone.id));
  }

  resume(site?: Zone): Promise<RequestTicket> {
    const { zone, track } = this.runningTime(site);
    track.resume();
    return this.confirm(zone, this.broker.resume(zone.id), track.breaks!.at(-1));
  }

  /** The latest 25. */
  list(site?: Zone): Promise<WorkTimeTrack[]> {
    return this.makeCancellable(this.broker, 'list', ({ result }) => this.map(result), this.held(site).id);
  }

  /** Asks the server. */
  get({ id }: { id?: number }, canceller?: PromiseLike<unknown>): Promise<WorkTimeTrack | null> {
    return this.unsent.duringLoad(async () => this.mapTimeOfZone(id, await this.broker.get(id, canceller)));
  }

  /** What the server has just said, unless a later change still waits in the queue. */
  mapTimeOfZone(id: number | undefined, record: RunningTimeRecord | null | undefined): WorkTimeTrack | null {
    const { timeTrack } = this.unsent.putBack(matter('site time', id), { timeTrack: this.mapSingle(record) });
    return timeTrack ?? null;
  }

  /** Stores the change once its request is safe, as with the work time. */
  private async confirm(zone: Zone, request: Promise<RequestTicket>, changed?: Model): Promise<RequestTicket> {
    const { id, timeTrack } = zone;
    const ticket = await this.unsent.keep(matter('site time', id), { timeTrack }, request);
    // The user may have gone on to another site.
    if (currentZone() === zone) await service(CURRENT_ZONE).update(changed ?? 'timeTrack');
    return ticket;
  }

  /** A site that was left and opened again is another object. */
  private held(site?: Zone): Zone {
    const current = currentZone();
    const zone = site && site.id !== current?.id ? site : current;
    if (!zone) throw new IsNilException('zone not set');
    return zone;
  }

  private runningTime(site?: Zone): { zone: Zone; track: WorkTimeTrack } {
    const zone = this.held(site);
    if (!zone.timeTrack) throw new NotRunning();
    return { zone, track: zone.timeTrack };
  }
}
