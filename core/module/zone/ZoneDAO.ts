import { Injectable, inject } from '@angular/core';
import { Customer } from 'core/module/zone/Customer';
import { Zone } from 'core/module/zone/Zone';
import { ZoneBroker } from 'core/module/zone/ZoneBroker';
import { ZoneMapper } from 'core/module/zone/ZoneMapper';
import type { ZoneRecord } from 'core/module/zone/ZoneRecord';
import { ZoneSessionStorage } from 'core/module/zone/ZoneSessionStorage';
import { ZoneSyncService } from 'core/module/zone/ZoneSyncService';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { Log } from 'core/utils/log/Log';
import type { Model } from 'core/utils/model/Model';

/** The sites of the user, and the one that he works on. */
@Injectable({ providedIn: 'root' })
export class ZoneDAO extends DAO {
  private readonly broker = inject(ZoneBroker);
  private readonly config = inject(Config);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly mapper = inject(ZoneMapper);
  private readonly session = inject(ZoneSessionStorage);
  private readonly queue = inject(ZoneSyncService);
  private readonly unsent = inject(UnsentChanges);
  private latestLoad?: symbol;

  constructor() {
    super();
    const { RESET_APP, ZONE_EXIT } = this.hooks.HOOK;
    this.hooks.register(ZONE_EXIT, () => this.session.unset());
    // What is still on its way is not opened for the next user.
    this.hooks.register(RESET_APP, () => (this.latestLoad = undefined));
  }

  getCurrent(): Zone | undefined {
    return this.session.get();
  }

  /** Without telling anybody. Resolves when the site is on the phone; in memory it is at once. */
  setCurrentZone(zone: Zone): Promise<void> {
    return this.session.set(zone);
  }

  unsetCurrent(): Promise<void> {
    const zone = this.getCurrent();
    if (zone) this.hooks.execute(this.hooks.HOOK.ZONE_EXIT, zone);
    return this.session.unset();
  }

  /**
   * Persists what was changed at a path inside the site, or a record of it. A failure is logged and stops nothing: some
   * records, such as a tag that was looked up, do not belong to the site.
   */
  async update(part: string | Model, shallow?: boolean): Promise<void> {
    if (!this.getCurrent()) return;
    try {
      await (typeof part === 'string' ? this.session.update(part) : this.session.updateModel(part, shallow));
    } catch (error) {
      this.log.warn('A change of the site is not stored', error);
    }
  }

  async listForUser(canceller?: PromiseLike<unknown>): Promise<Zone[]> {
    const summaries = await this.broker.listForUser(canceller);
    return summaries.map(({ customerName, ...zone }) => new Zone({ ...zone, parent: { name: customerName } }));
  }

  /** Makes a site the current one. Of overlapping loads the one asked for last wins; the others change nothing. */
  async get({ id }: { id?: number }, canceller: PromiseLike<unknown>): Promise<Zone> {
    const load = (this.latestLoad = Symbol('load'));
    const current = this.getCurrent();
    if (current && current.id === id) return current;

    await this.queue.sync(canceller);
    return this.unsent.duringLoad(async () => {
      const record = await this.broker.get(id, canceller);
      await this.mapper.prepare(record);
      if (this.latestLoad !== load) throw new Error(`Nobody waits for the site ${id} any more`);
      return this.enter(record);
    });
  }

  mapZone(record: ZoneRecord): Zone {
    const { id, name, description, street, city, zip, keys, tourcases, contacts, customer } = record;
    const wanted = this.config.stage.dev.location.flags.trackCases;
    const sent = record.gpsSettings ?? { incident: record.caseWithGPS };
    const all = { incident: wanted, job: wanted, key: wanted, scan: wanted };
    const zone = new Zone({
      id,
      name,
      description,
      street,
      city,
      zip,
      keys: keys ?? [],
      tourcases: tourcases ?? [],
      contacts: contacts ?? [],
      parent: new Customer(customer),
      caseLocationTrack: wanted === undefined ? { ...sent } : all,
    });
    this.mapper.map(zone, record);
    return zone;
  }

  private enter(record: ZoneRecord): Zone {
    const { ZONE_ENTER, ZONE_EXIT } = this.hooks.HOOK;
    const previous = this.getCurrent();
    if (previous) {
      this.hooks.execute(ZONE_EXIT, previous);
      void this.session.unset();
    }
    // Nobody's site while it is mapped: so nothing half-done is stored.
    const zone = this.mapZone(record);
    // Everybody goes on as soon as it is in memory; a large one takes its time to the phone's storage.
    this.setCurrentZone(zone).catch((error: unknown) => void this.log.error('The site is not stored', error));
    this.hooks.execute(ZONE_ENTER, zone);
    return zone;
  }
}
