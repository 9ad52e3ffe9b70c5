import { User } from 'core/module/user/User';
import { State, StateName } from 'core/utils/navigation/State';
import { KeyOrText } from 'core/utils/translation/translate';

export interface MenuEntry {
  label: KeyOrText;
  screen: StateName;
  icon: string;
  /** Who may see it; everyone without. */
  isFor?: (user: User) => boolean;
}

/** What the app offers, in the groups and the order of the start screen. */
export const MENU: readonly (readonly MenuEntry[])[] = [
  [
    { label: 'SELECT_ZONE', screen: State.ZONES, icon: 'business-outline' },
    {
      label: 'WORK_TIME_TRACKING',
      screen: State.TIME_TRACK,
      icon: 'time-outline',
      isFor: ({ permissions, timeTrack }) => !!permissions?.workTimeTrack || !!timeTrack,
    },
    { label: 'AGENDA', screen: State.AGENDA, icon: 'calendar-outline' },
    { label: 'CASES', screen: State.CASES, icon: 'briefcase-outline', isFor: ({ modules }) => !!modules.cases },
  ],
  [
    { label: 'ABSENCES', screen: State.ABSENCES, icon: 'airplane-outline', isFor: ({ modules }) => !!modules.roster },
    { label: 'SHIFTS', screen: State.SHIFTS, icon: 'people-outline', isFor: ({ modules }) => !!modules.roster },
  ],
  [
    { label: 'FILES', screen: State.FILES, icon: 'folder-outline', isFor: ({ permissions }) => !!permissions?.files },
    {
      label: 'KEY_MANAGEMENT',
      screen: State.KEYS,
      icon: 'key-outline',
      isFor: ({ permissions }) => !!permissions?.keys,
    },
    { label: 'Styleguide', screen: State.STYLE_GUIDE, icon: 'color-palette-outline' },
    { label: 'VISITOR_COUNTER', screen: State.COUNTER, icon: 'add-circle-outline' },
    {
      label: 'ADMINISTRATION',
      screen: State.ADMIN,
      icon: 'construct-outline',
      isFor: ({ permissions }) => !!permissions?.admin,
    },
    { label: 'SETTINGS', screen: State.SETTINGS, icon: 'settings-outline' },
  ],
];
