import { Injectable } from '@angular/core';
import { TimeTrackDAO } from 'core/module/timetrack/TimeTrackDAO';

/** The time that a user works on the current site. */
@Injectable({ providedIn: 'root' })
export class ZoneTimeTrackDAO extends TimeTrackDAO {}
