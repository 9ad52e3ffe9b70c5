/*
 * Puts the work time panel on a screen of its own, under a header whose second title follows the
 * panel's open tab through the template reference.
 */
import { Component } from '@angular/core';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { WorkTimeTrackPanel } from 'core/module/timetrack/workTimeTrack/ui/WorkTimeTrackPanel';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

@Component({
  selector: 'work-time-track-view',
  imports: [HeaderTitleElement, TranslatePipe, WorkTimeTrackPanel],
  template: `<header-title [main]="'WORK_TIME_TRACKING' | translate" [secondary]="panel.tab.title" />
    <work-time-track #panel />`,
})
export class WorkTimeTrackController {}
