/*
 * Keeps the durations of the given time track current while they are on the screen. It has them
 * worked out once at the start and then at each TICK, until the component is destroyed. The track
 * is changed in place, so whoever holds the same object sees the new durations too.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import type { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { MsToHoursPipe } from 'core/utils/filters/MsToHoursPipe';
import { HookService } from 'core/utils/HookService';
import type { StateName } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { LabelPipe } from 'core/utils/translation/LabelPipe';
import type { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The time worked so far, and the breaks, second by second. */
@Component({
  selector: 'time-track-preview',
  imports: [LabelPipe, MsToHoursPipe, NgTemplateOutlet, TranslatePipe],
  templateUrl: './TimeTrackPreview.html',
  styleUrl: './TimeTrackPreview.scss',
})
export class TimeTrackPreview implements OnInit, OnDestroy {
  @Input() timeTrack?: WorkTimeTrack | null;
  /** The screen that a tap opens. */
  @Input() redirectOnClick?: StateName;
  @Input() timeLocale: KeyOrText = 'WORK_TIME';
  /** Shown while no time runs. */
  @Input() notActiveLocale?: KeyOrText;
  private readonly hooks = inject(HookService);
  private readonly states = inject(StateService);
  private deregister?: () => void;

  ngOnInit(): void {
    // Reads the input anew at each call, so another track, or none, needs no new registration.
    const update = () => this.timeTrack?.updateWorkTimeDuration();
    update();
    this.deregister = this.hooks.register(this.hooks.HOOK.TICK, update, { foregroundOnly: true });
  }

  ngOnDestroy(): void {
    // Otherwise the hook would go on calling a component that is gone.
    this.deregister?.();
  }

  /**
   * Needs redirectOnClick to be set, as the assertion does not check it.
   */
  open(): void {
    void this.states.go(this.redirectOnClick!);
  }
}
