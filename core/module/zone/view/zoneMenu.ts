/*
 * Describes a site's menu as plain data: entries with a label, an icon and a target screen, some
 * with a count, a note or further params. It returns entries that are not offered as well;
 * ZoneView filters them out and, on a tap, calls params and passes the result on to the screen.
 */
import type { User } from 'core/module/user/User';
import { siteTasks } from 'core/module/zone/view/siteTasks';
import type { Zone } from 'core/module/zone/Zone';
import { State, type StateName } from 'core/utils/navigation/State';
import type { ScreenParams } from 'core/utils/navigation/ScreenState';
import type { KeyOrText } from 'core/utils/translation/translate';

export interface ZoneMenuEntry {
  label: KeyOrText;
  icon: string;
  screen: StateName;
  /**
   * Left out or undefined means offered; only false hides the entry.
   */
  isOffered?: boolean;
  /** How many there are. */
  count?: number;
  note?: KeyOrText;
  /**
   * A function, so that tasks or files are collected at the tap and not each time the menu is
   * built.
   */
  params?: () => ScreenParams;
}

/**
 * The counts may be undefined while nothing has been loaded; the entry then has no number.
 */
interface Place {
  zone: Zone;
  user: User;
  startedTasks?: number;
  /** To be read. */
  memoCount?: number;
  /** Those that the user knows of. */
  caseCount?: number;
}

/** What can be done at a site, in the order of its screen. */
export function zoneMenu({ zone, user: { permissions }, startedTasks, memoCount, caseCount }: Place): ZoneMenuEntry[] {
  // Permissions pass through !! for a reason: a missing one would otherwise be undefined, which
  // the filter in ZoneView takes as offered. With a caseCount of 0 or undefined the cases are
  // hidden. The time entry also stays without the permission as long as a time runs at the site.
  return [
    { label: 'CAPTURE_EVENT', icon: 'alert-circle-outline', screen: State.ZONE_INCIDENT },
    {
      label: 'MEMOS',
      icon: 'mail-outline',
      screen: State.ZONE_MEMOS,
      isOffered: !!permissions?.memos,
      count: memoCount,
    },
    {
      label: 'OPEN_JOBS',
      icon: 'briefcase-outline',
      screen: State.ZONE_JOBS,
      count: zone.jobs?.available.all.length,
    },
    {
      label: 'AGENDA',
      icon: 'calendar-outline',
      screen: State.ZONE_AGENDA,
      count: startedTasks,
      // Takes the full task list of each bucket, whereas the count above covers the started ones
      // only.
      params: () => ({ schedule: siteTasks(zone, ({ tasks }) => tasks) }),
    },
    { label: 'MY_CASES', icon: 'cube-outline', screen: State.ZONE_CASES, isOffered: !!caseCount, count: caseCount },
    {
      label: 'CHECKPOINTS',
      icon: 'location-outline',
      screen: State.ZONE_CHECKPOINTS,
      count: zone.checkpoints.length,
    },
    {
      label: 'KEY_MANAGEMENT',
      icon: 'key-outline',
      screen: State.ZONE_KEYS,
      isOffered: !!permissions?.keys,
    },
    {
      label: 'FILES',
      icon: 'folder-outline',
      screen: State.ZONE_FILES,
      isOffered: !!permissions?.files,
      count: zone.files?.length,
      params: () => ({ files: zone.files }),
    },
    {
      label: 'ZONE_TIME_TRACKING',
      icon: 'stopwatch-outline',
      screen: State.ZONE_TIME_TRACK,
      isOffered: !!permissions?.zoneTimeTrack || !!zone.timeTrack,
      note: zone.timeTrack ? 'ACTIVE' : 'INACTIVE',
    },
  ];
}
