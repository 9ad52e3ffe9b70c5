import { Component, inject } from '@angular/core';
import { TechnicalAlarm } from 'core/module/alarm/technicalAlarm/TechnicalAlarm';
import { TimeAlarm } from 'core/module/alarm/timeAlarm/TimeAlarm';
import { DurationPipe } from 'core/utils/filters/DurationPipe';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The alarms of a lone worker, and how long each of them still keeps quiet. */
@Component({
  selector: 'alarm-dialog',
  imports: [DurationPipe, ModalHeader, TranslatePipe],
  templateUrl: './AlarmDialog.html',
  styleUrl: './AlarmDialog.scss',
})
export class AlarmDialog {
  readonly modal = inject(ModalHandle);
  readonly technicalAlarm = inject(TechnicalAlarm);
  private readonly timeAlarm = inject(TimeAlarm);

  get countdowns() {
    return [
      { title: 'PRE_ALARM', timer: this.timeAlarm.oWarnTimer },
      { title: 'TIME_ALARM', timer: this.timeAlarm.oTimer },
    ];
  }
}
