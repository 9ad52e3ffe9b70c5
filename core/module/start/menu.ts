/*
 * Lists the entries of the start screen as plain data: label, target screen, icon and, where
 * needed, a condition on the user. The order of the groups and entries here is the order on the
 * screen. StartController evaluates the conditions and leaves out groups that end up empty, so an
 * entry added here appears without further code.
 */
import {
  addCircleOutline,
  airplaneOutline,
  businessOutline,
  calendarOutline,
  colorPaletteOutline,
  constructOutline,
  cubeOutline,
  folderOutline,
  keyOutline,
  peopleOutline,
  settingsOutline,
  timeOutline,
} from 'ionicons/icons';
import { User } from 'core/module/user/User';
import type { MenuItem } from 'core/utils/lists/MenuList';
import { State, StateName } from 'core/utils/navigation/State';

export interface MenuEntry extends MenuItem {
  /**
   * Besides being the target, this is what StartController compares to find the style guide. That
   * entry carries no isFor below, yet a configuration setting decides whether it is offered.
   */
  screen: StateName;
  /** Who may see it; everyone without. */
  isFor?: (user: User) => boolean;
}

/** What the app offers, in the groups and the order of the start screen. */
export const MENU: readonly (readonly MenuEntry[])[] = [
  [
    { label: 'SELECT_ZONE', screen: State.ZONES, icon: businessOutline },
    {
      label: 'WORK_TIME_TRACKING',
      screen: State.TIME_TRACK,
      icon: timeOutline,
      // Either is enough. A work time that is already running keeps the entry visible for a user
      // without the right, so the screen remains within reach.
      isFor: ({ permissions, timeTrack }) => !!permissions?.workTimeTrack || !!timeTrack,
    },
    { label: 'AGENDA', screen: State.AGENDA, icon: calendarOutline },
    { label: 'CASES', screen: State.CASES, icon: cubeOutline, isFor: ({ modules }) => !!modules.cases },
  ],
  [
    { label: 'ABSENCES', screen: State.ABSENCES, icon: airplaneOutline, isFor: ({ modules }) => !!modules.roster },
    { label: 'SHIFTS', screen: State.SHIFTS, icon: peopleOutline, isFor: ({ modules }) => !!modules.roster },
  ],
  [
    { label: 'FILES', screen: State.FILES, icon: folderOutline, isFor: ({ permissions }) => !!permissions?.files },
    {
      label: 'KEY_MANAGEMENT',
      screen: State.KEYS,
      icon: keyOutline,
      // Permissions may be missing, which counts as not having the right. The conditions on
      // modules have no such guard and need a user whose modules are set.
      isFor: ({ permissions }) => !!permissions?.keys,
    },
    { label: 'Styleguide', screen: State.STYLE_GUIDE, icon: colorPaletteOutline },
    { label: 'VISITOR_COUNTER', screen: State.COUNTER, icon: addCircleOutline },
    {
      label: 'ADMINISTRATION',
      screen: State.ADMIN,
      icon: constructOutline,
      isFor: ({ permissions }) => !!permissions?.admin,
    },
    { label: 'SETTINGS', screen: State.SETTINGS, icon: settingsOutline },
  ],
];
