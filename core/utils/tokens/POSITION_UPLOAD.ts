import { InjectionToken } from '@angular/core';
import type { Position } from 'core/utils/geolocation/Position';

/** Sends a position to the server, through the queue. */
export const POSITION_UPLOAD = new InjectionToken<{ pushPosition(position: Position): Promise<unknown> }>(
  'position upload',
);
