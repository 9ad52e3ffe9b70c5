import type { CheckPoint } from 'core/module/scannable/checkpoint/CheckPoint';
import { CheckPointDAO } from 'core/module/scannable/checkpoint/CheckPointDAO';
import type { ShiftCase } from 'core/module/shifts/ShiftCase';
import type { Job } from 'core/module/task/job/Job';
import { JobDAO } from 'core/module/task/job/JobDAO';
import type { JobRecord } from 'core/module/task/job/JobRecord';
import { TaskBucket } from 'core/module/task/TaskBucket';
import type { TourCheckpointRecord, TourTreeNode, ToursRecord } from 'core/module/task/tour/TourRecord';
import { Customer } from 'core/module/zone/Customer';
import { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { service } from 'core/utils/service';

/**
 * Where the tours of a site lead: checkpoints and jobs, also of other sites of the customer. A job that the site has
 * itself is the very same object here. A checkpoint is not: it belongs to the tours.
 */
export class TourPlaces {
  private readonly checkpoints = new Map<number, CheckPoint>();
  private readonly jobs = new Map<number, Job>();
  private readonly zones = new Map<number, Zone>();
  /** By the id of a job or a checkpoint, where it stands in the tree. */
  private readonly zonesOfJob = new Map<number, Zone[]>();
  private readonly zoneOfCheckpoint = new Map<number, Zone>();

  constructor(
    private readonly zone: Zone,
    { tree, checkpoints = [], jobs: records }: ToursRecord,
    private readonly nextShifts: ShiftCase[],
  ) {
    this.zones.set(zone.id!, zone);
    this.readTree(tree);
    for (const { jobs } of [zone, ...zone.checkpoints]) {
      const known = jobs instanceof TaskBucket ? (jobs.tasks as Job[]) : [];
      for (const job of known) if (!this.jobs.has(job.id!)) this.jobs.set(job.id!, job);
    }

    const tourJobs = records.map((record) => this.mapJob(record));
    for (const record of checkpoints) if (!this.checkpoints.has(record.id!)) this.mapCheckpoint(record);
    for (const other of this.zones.values()) {
      if (other === zone) continue;
      const tasks = tourJobs.filter(({ assignment }) => assignment.zones.some(({ id }) => id === other.id));
      other.jobs = new TaskBucket({ tasks });
    }
  }

  /** That of the tours, else the site's own. */
  checkpoint(id: number | undefined): CheckPoint | undefined {
    return this.checkpoints.get(id!) ?? this.zone.checkpoints.find((checkpoint) => checkpoint.id === id);
  }

  private readTree(tree: ToursRecord['tree']): void {
    const isZone = (value: unknown) => (value as Partial<TourTreeNode> | null | undefined)?.type === 'zone';
    for (const { value, path } of _.searchTree(tree, isZone)) {
      const node = value as TourTreeNode;
      // It stands in the list of its customer's children.
      const customer = _.get({ tree }, ['tree', ...path.slice(0, -2)]) as TourTreeNode | undefined;
      const zone = this.zones.get(node.id) ?? zoneOf(node, customer);
      this.zones.set(node.id, zone);
      for (const { type, id } of node.children ?? []) {
        const ofJob = this.zonesOfJob.get(id) ?? [];
        if (type === 'job' && !ofJob.includes(zone)) this.zonesOfJob.set(id, [...ofJob, zone]);
        const isCheckpoint = type === 'checkpoint' || type?.includes('tag.');
        if (isCheckpoint && !this.zoneOfCheckpoint.has(id)) this.zoneOfCheckpoint.set(id, zone);
      }
    }
  }

  private mapJob(record: JobRecord): Job {
    const zones = this.zonesOfJob.get(record.id) ?? [];
    const known = this.jobs.get(record.id);
    if (!known) return this.addJob(service(JobDAO).map(record, zones, undefined, this.nextShifts));
    addMissing(known.assignment.zones, zones);
    return known;
  }

  private mapCheckpoint({ jobs, ...record }: TourCheckpointRecord): void {
    const parent = this.zoneOfCheckpoint.get(record.id!);
    // The tree tells the site, and there it is whole.
    const mapped = { ...record, customer: undefined, zone: undefined, parent };
    const checkpoint = parent && service(CheckPointDAO).map(mapped);
    if (!checkpoint) return;
    this.checkpoints.set(checkpoint.id!, checkpoint);
    if (!jobs) return;
    const tasks = jobs.map((job) => {
      const known = this.jobs.get(job.id);
      if (!known) return this.addJob(service(JobDAO).map(job, undefined, [checkpoint], this.nextShifts));
      addMissing(known.assignment.checkpoints, [checkpoint]);
      return known;
    });
    checkpoint.jobs = new TaskBucket({ tasks });
  }

  private addJob(job: Job): Job {
    this.jobs.set(job.id!, job);
    return job;
  }
}

function zoneOf({ id, name, gpsSettings }: TourTreeNode, customer?: TourTreeNode): Zone {
  const parent = new Customer({ id: customer?.id, name: customer?.name });
  return new Zone({ id, name, caseLocationTrack: { ...gpsSettings }, parent });
}

function addMissing<T extends { id?: number }>(list: T[], items: readonly T[]): void {
  for (const item of items) if (!list.some(({ id }) => id === item.id)) list.push(item);
}
