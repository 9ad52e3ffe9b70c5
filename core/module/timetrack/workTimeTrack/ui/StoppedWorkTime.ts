/*
 * Shows start and end, breaks and the total without breaks of a work time, as the content of a
 * popup. It computes nothing itself and only formats the track that the popup hands over.
 */
import { Component, inject } from '@angular/core';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { MsToHoursWithoutSecondsPipe } from 'core/utils/filters/MsToHoursWithoutSecondsPipe';
import { ShowHoursPipe } from 'core/utils/filters/ShowHoursPipe';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What a guard has worked when a checkpoint ends his work time. */
@Component({
  selector: 'stopped-work-time',
  imports: [MsToHoursWithoutSecondsPipe, ShowHoursPipe, TranslatePipe],
  template: `<dl>
    <dt>{{ 'WORK_TIME' | translate }}</dt>
    <dd>{{ track.start | showHours }} - {{ track.end | showHours }}</dd>
    <dt>{{ 'BREAK_TIME' | translate }}</dt>
    <dd>{{ track.breakDuration | msToHoursWithoutSeconds }}</dd>
    <dt>{{ 'TOTAL' | translate }}</dt>
    <dd>{{ track.durationWithoutBreaks | msToHoursWithoutSeconds }}</dd>
  </dl>`,
})
export class StoppedWorkTime {
  /**
   * What notifyTimeTrackStop gives as scopeParams. By then the track is stopped and its durations
   * are updated.
   */
  readonly track = inject<PopupHandle<WorkTimeTrack>>(PopupHandle).p;
}
