import { addIcons } from 'ionicons';
import { businessOutline, keyOutline, peopleOutline, personOutline } from 'ionicons/icons';

const LINE = "stroke-linecap='round' stroke-linejoin='round' class='ionicon-fill-none ionicon-stroke-width'";
const hangingKey = (angle: number) =>
  `<path transform='rotate(${angle} 256 152)' d='M256 256v216m0-24h44m-44-64h44' ${LINE}/>`;

/** A ring with three keys, drawn like the other icons. */
const keyRing = `data:image/svg+xml;utf8,<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 512 512' class='ionicon'><circle cx='256' cy='152' r='104' ${LINE}/>${[42, 0, -42].map(hangingKey).join('')}</svg>`;

addIcons({ businessOutline, keyOutline, keyRing, peopleOutline, personOutline });

/** By the type of what stands in the tree of keys. */
export const KEY_ICONS: Partial<Record<string, string>> = {
  customer: 'people-outline',
  building: 'business-outline',
  key: 'key-outline',
  keyring: 'key-ring',
};
