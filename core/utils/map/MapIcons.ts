import { Injectable, inject } from '@angular/core';
import { Time } from 'core/utils/time/Time';
import { VersionService } from 'core/utils/update/VersionService';

const SINCE_PNG = '8.6.0';

/** The pictures of the markers, below the files that updates never replace. */
@Injectable({ providedIn: 'root' })
export class MapIcons {
  ICON = {
    PIN: 'assets/icons/map-pin.png',
    CHECKMARK: 'assets/icons/map-checkmark.png',
    PIN_POI: 'assets/icons/map-pin-poi.png',
  };

  constructor() {
    const versions = inject(VersionService);
    inject(Time)
      .waitToLoad(versions, 'baseVersion')
      .then(
        () => versions.isBaseVersionAtLeast(SINCE_PNG) || this.useDrawings(),
        () => undefined, // an unknown package counts as new
      );
  }

  /** Older packages came with these. */
  private useDrawings(): void {
    this.ICON = {
      PIN: 'assets/icons/map-pin.svg',
      CHECKMARK: 'assets/icons/map-checkmark.svg',
      PIN_POI: 'assets/icons/map-checkmark-grey.svg',
    };
  }
}
