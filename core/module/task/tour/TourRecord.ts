import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { ScannableRecord } from 'core/module/scannable/ScannableRecord';
import type { OccurrenceRecord } from 'core/module/schedule/OccurrenceRecord';
import type { ScheduleRule } from 'core/module/schedule/ScheduleRule';
import type { JobRecord } from 'core/module/task/job/JobRecord';

/** A stop of a tour as the server sends it. */
export interface TourPointRecord {
  id: number;
  name?: string;
  description?: string;
  /** Only its `id` is read. Missing when the checkpoint was deleted. */
  scannable?: Pick<ScannableRecord, 'id'> | null;
  directions?: { next?: string; previous?: string } | null;
  /** Absent means yes. */
  flexibleOrder?: boolean;
}

/** A tour as the server sends it. */
export interface TourRecord {
  id: number;
  name?: string;
  description?: string;
  amountTourPoints?: number;
  make_flexible_order_required?: boolean;
  routepoints?: TourPointRecord[];
  occurrences?: OccurrenceRecord[] | null;
  scheduleRules?: Partial<ScheduleRule>[] | null;
  /** In minutes, as number or text. */
  minDuration?: number | string | null;
  maxDuration?: number | string | null;
  forceMinDuration?: boolean;
  informMinDuration?: boolean;
  informMaxDuration?: boolean;
  timestamp?: string;
  /** The sites, where the tour does not come with one. */
  parents?: Place[] | null;
}

/**
 * The groups that the tours reach, down to the sites. A site has the type "zone", its jobs "job", its checkpoints
 * "checkpoint" or the type of a scannable.
 */
export interface TourTreeNode {
  type?: string;
  id: number;
  name?: string;
  gpsSettings?: { incident?: boolean; job?: boolean; key?: boolean; scan?: boolean };
  children?: TourTreeNode[];
}

export type TourCheckpointRecord = Omit<ScannableRecord, 'jobs'> & { jobs?: JobRecord[] };

/** All about tours that comes with a site; they may lead through other sites of the customer. */
export interface ToursRecord {
  tree?: TourTreeNode | TourTreeNode[];
  checkpoints?: TourCheckpointRecord[];
  /** Of the other sites. */
  jobs: JobRecord[];
  entries: TourRecord[];
}
