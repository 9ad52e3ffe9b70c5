import { Injectable } from '@angular/core';
import type { TourCase } from 'core/module/task/tour/TourCase';
import type { Zone } from 'core/module/zone/Zone';

/** The walk that goes on right now. Without one nothing is set. */
@Injectable({ providedIn: 'root' })
export class TourService {
  oTourCase?: TourCase;
  /** Of the point that was visited last: a tour may lead through several sites. */
  oZone?: Zone;
}
