/*
 * Prepares a walk, new or resumed, and then goes to the tour screen, with the transition animation
 * started first. begin and resume differ in the step they hand to lead, which waits for it before
 * it navigates and turns a failure of either into a log entry and a toast.
 */
import { Injectable, inject } from '@angular/core';
import { TaskHistoryStorage } from 'core/module/task/TaskHistoryStorage';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourCaseDAO } from 'core/module/task/tour/TourCaseDAO';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { Log } from 'core/utils/log/Log';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { ToastService } from 'core/utils/toast/ToastService';

/** The way from a tap to the tour screen, also without a connection. */
@Injectable({ providedIn: 'root' })
export class TourStart {
  private readonly animation = inject(AnimationService);
  private readonly history = inject(TaskHistoryStorage);
  private readonly log = inject(Log);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);
  private readonly tourCases = inject(TourCaseDAO);
  private readonly zones = inject(ZoneDAO);

  /** A new walk. Its tour counts as done in this window from now on. */
  begin(tour: Tour): Promise<void> {
    return this.lead(tour, async () => {
      // Comes first: when the case cannot be created, the tour is neither marked as done nor added
      // to the history.
      await this.tourCases.createCase(tour, this.zones.getCurrent()!);
      tour.setToDone();
      this.history.add(tour);
      // Not waited for, so the screen need not wait for these updates, and their rejection does
      // not reach the catch in lead.
      void this.zones.update(tour);
      if (tour.occurrence) void this.zones.update(tour.occurrence);
    });
  }

  resume(tourCase: TourCase): Promise<void> {
    return this.lead(tourCase.task!, () => this.tourCases.resumeCase(tourCase));
  }

  private async lead({ id: tourId }: Tour, prepare: () => Promise<unknown>): Promise<void> {
    this.animation.startTransition();
    try {
      await prepare();
      await this.states.go(State.ZONE_TOUR, { zoneId: this.zones.getCurrent()?.id, tourId });
    } catch (error) {
      this.log.error('The tour screen does not open', error);
      // No new screen follows, so the animation has to end here.
      this.animation.stopTransition();
      this.toasts.showLongToast('UNEXPECTED_ERROR');
    }
  }
}
