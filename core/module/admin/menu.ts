import {
  bluetoothOutline,
  cardOutline,
  informationCircleOutline,
  keyOutline,
  navigateOutline,
  radioOutline,
  swapHorizontalOutline,
} from 'ionicons/icons';
import type { MenuEntry } from 'core/module/start/menu';
import { State } from 'core/utils/navigation/State';

/** What a supervisor sets up on site. */
export const ADMIN_MENU: readonly MenuEntry[] = [
  { label: 'ADD_CHECKPOINT', screen: State.ADMIN_ZONES, icon: radioOutline },
  { label: 'READ_CHECKPOINT', screen: State.ADMIN_READ_CHECKPOINT, icon: informationCircleOutline },
  { label: 'SWAP_CHECKPOINT', screen: State.ADMIN_SWAP_CHECKPOINT, icon: swapHorizontalOutline },
  { label: 'ADD_ID_CARD', screen: State.ADMIN_USERS, icon: cardOutline },
  { label: 'ADMIN_ADD_KEY', screen: State.ADMIN_KEYS, icon: keyOutline },
  { label: 'REGISTER_BEACON', screen: State.ADMIN_BEACON_ZONES, icon: bluetoothOutline },
  { label: 'ADMIN_EDIT_TOURS', screen: State.ADMIN_TOURS_ZONES, icon: navigateOutline },
];
