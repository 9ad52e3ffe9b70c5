/*
 * Feeds the task list with the tours of the current zone and turns its two callbacks into starting
 * or resuming a walk. On entry it labels and updates the bucket and follows the schedules until
 * the screen is left. A start first looks in that same bucket for an open case of the tour, and
 * what the guard answers decides between resuming, aborting and beginning. Everything that leads
 * into a walk goes through TourStart.
 */
import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { navigateOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { followSchedules } from 'core/module/schedule/followSchedules';
import type { Task } from 'core/module/task/Task';
import type { TaskBucket } from 'core/module/task/TaskBucket';
import type { TaskCase } from 'core/module/task/TaskCase';
import { TourCaseExistsModal } from 'core/module/task/tour/list/TourCaseExistsModal';
import type { Tour } from 'core/module/task/tour/Tour';
import type { TourCase } from 'core/module/task/tour/TourCase';
import { TourService } from 'core/module/task/tour/TourService';
import { TourStart } from 'core/module/task/tour/TourStart';
import type { TaskListOptions } from 'core/module/task/ui/tasks/TaskListOptions';
import { TasksDirective } from 'core/module/task/ui/tasks/TasksDirective';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ navigateOutline });

/** The tours of the current site, and the walks that can be resumed. */
@Component({
  selector: 'tours-view',
  imports: [EmptyList, HeaderTitleElement, IonContent, TasksDirective, TranslatePipe],
  templateUrl: './ToursView.html',
})
export class ToursController {
  bucket?: TaskBucket;
  /**
   * The object itself stays the same, only markedTaskId is written into it on each entry. The
   * arrow functions keep this bound when the list calls them.
   */
  readonly options: TaskListOptions = {
    execute: (tour: Task) => this.startTour(tour as Tour),
    resume: (tourCase: TaskCase) => this.resumeTour(tourCase as TourCase),
  };
  private readonly existing = inject(TourCaseExistsModal);
  private readonly popups = inject(PopupService);
  private readonly run = inject(TourService);
  private readonly start = inject(TourStart);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly zones = inject(ZoneDAO);
  private unfollow?: () => void;

  beforeEnter(): void {
    this.options.markedTaskId = this.states.getParams<{ tourId?: number }>().tourId;
    const bucket = (this.bucket = this.zones.getCurrent()?.tours);
    // Without a current zone, or with one that has no tours, there is nothing to label or to
    // follow, and bucket stays undefined.
    if (!bucket) return;
    bucket.label = {
      cases: 'TOURS_PAUSED',
      availablePrefix: 'AVAILABLE_TOURS',
      soonAvailablePrefix: 'SOON_AVAILABLE_TOURS',
    };
    bucket.update();
    // Keeps the function that ends the following, for afterLeave to call. The closure holds this
    // very bucket, not whatever this.bucket may become later.
    this.unfollow = followSchedules(() => bucket.update());
  }

  afterLeave(): void {
    this.unfollow?.();
  }

  async startTour(tour: Tour): Promise<void> {
    // A second tap while the lock holds ends here, before it can open a second question or begin a
    // second walk.
    if (this.time.tempLock('tour-start')) return;
    if (!tour.tourpoints.length) {
      void this.popups.create({
        isAlert: true,
        titleI18n: 'NO_CHECKPOINTS_CANT_START',
        subTitleI18n: 'TOUR_CANNOT_BE_STARTED_DELETED_TOUR',
      });
      return;
    }
    // A case counts as open for this tour when its task has the same id. Without a bucket or a
    // match, open is undefined and the choice falls to 'create' without asking.
    const open = this.bucket?.cases.find(({ task }) => task?.id === tour.id) as TourCase | undefined;
    const choice = open ? await this.existing.show(open) : 'create';
    // An undefined choice matches no branch, so the open walk stays untouched. With 'abort' the
    // new walk begins only after the old one was really aborted. The assertions on open hold
    // because 'resume' and 'abort' can only come from the question, which is asked only when open
    // is set.
    if (choice === 'resume') await this.resumeTour(open!);
    else if (choice === 'create' || (choice === 'abort' && (await this.isAborted(open!)))) await this.start.begin(tour);
  }

  async resumeTour(tourCase: TourCase): Promise<void> {
    // Uses a lock of its own, so a resume that comes out of startTour is not stopped by the
    // 'tour-start' lock taken a moment before.
    if (!this.time.tempLock('tour-resume')) await this.start.resume(tourCase);
  }

  private isAborted(tourCase: TourCase): Promise<boolean> {
    // Turns the rejection into false, so that startTour can use the outcome as a plain condition.
    return this.run.abortCase(tourCase).then(
      () => true,
      () => false, // no reason given: everything stays as it was
    );
  }
}
