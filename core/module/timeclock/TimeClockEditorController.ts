import { Component, OnDestroy, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { TimeClock } from 'core/module/timetrack/workTimeTrack/ui/TimeClock';
import { WorkTimeTrackDAO } from 'core/module/timetrack/workTimeTrack/WorkTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** What the owner of a card does at the time clock. After one action, or when he leaves, it is the next one's turn. */
@Component({
  selector: 'time-clock-controls-view',
  imports: [HeaderTitleElement, IonContent, TimeClock, TranslatePipe],
  template: `<header-title [main]="'WORK_TIME_TRACKING' | translate" />
    <ion-content>
      <div class="screen"><time-clock showProtocol (success)="onSuccess()" /></div>
    </ion-content>`,
})
export class TimeClockEditorController implements OnDestroy {
  private readonly log = inject(Log);
  private readonly states = inject(StateService);
  private readonly times = inject(WorkTimeTrackDAO);
  private readonly users = inject(UserDAO);

  beforeLeave(): void {
    this.users.logout(true).catch((error: unknown) => void this.log.warn('The card is still logged in', error));
  }

  /** The next one asks for his own times. */
  ngOnDestroy(): void {
    this.times.cancel('list');
  }

  /** He may be quicker than the usual pace of screens. */
  onSuccess(): void {
    void this.states.goBack({ fast: true });
  }
}
