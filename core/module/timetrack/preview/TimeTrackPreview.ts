import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { WorkTimeTrack } from 'core/module/timetrack/WorkTimeTrack';
import { DurationFormat } from 'core/utils/dateUtils/DurationFormat';
import { HookService } from 'core/utils/HookService';
import { Screens } from 'core/utils/navigation/Screens';
import { StateName } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { KeyOrText } from 'core/utils/translation/translate';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The hours worked so far, and the breaks. */
@Component({
  selector: 'time-track-preview',
  imports: [NgTemplateOutlet, TranslatePipe],
  templateUrl: './TimeTrackPreview.html',
  styleUrl: './TimeTrackPreview.scss',
})
export class TimeTrackPreview implements OnInit, OnDestroy {
  @Input() track?: WorkTimeTrack | null;
  /** The screen that a tap opens. */
  @Input() opens?: StateName;
  @Input() label: KeyOrText = 'WORK_TIME';
  /** Shown while no time runs. */
  @Input() notActiveLabel?: KeyOrText;
  private readonly durations = inject(DurationFormat);
  private readonly hooks = inject(HookService);
  private readonly screens = inject(Screens);
  private readonly states = inject(StateService);
  private deregister?: () => void;

  ngOnInit(): void {
    const update = () => this.track?.updateWorkTimeDuration();
    update();
    this.deregister = this.hooks.register(this.hooks.HOOK.TICK, update, { foregroundOnly: true });
  }

  ngOnDestroy(): void {
    this.deregister?.();
  }

  get leadsOn(): boolean {
    return this.screens.isBuilt(this.opens);
  }

  humanize(ms: number | undefined): string {
    return this.durations.humanize(ms) ?? '';
  }

  open(): void {
    void this.states.go(this.opens!);
  }
}
