import { addIcons } from 'ionicons';
import {
  alertCircleOutline,
  arrowBack,
  checkmarkCircleOutline,
  chevronBack,
  chevronDown,
  chevronForward,
  closeOutline,
  ellipsisVertical,
  informationCircleOutline,
  searchOutline,
  warningOutline,
} from 'ionicons/icons';

/** Icons that many screens use. A feature adds its own beside its screens: `addIcons({ bedOutline })`. */
export function registerIcons(): void {
  addIcons({
    alertCircleOutline,
    arrowBack,
    checkmarkCircleOutline,
    chevronBack,
    chevronDown,
    chevronForward,
    closeOutline,
    ellipsisVertical,
    informationCircleOutline,
    searchOutline,
    warningOutline,
  });
}
