import { Injectable, inject } from '@angular/core';
import { filter, firstValueFrom } from 'rxjs';
import { Screens } from 'core/utils/navigation/Screens';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { ToastService } from 'core/utils/toast/ToastService';

/** Where something leads to. */
interface Goal {
  siteId?: number;
  /** It stays on the tour that is being walked. */
  isOnTour?: boolean;
}

/** Whatever leads away from a screen without a tap on it asks here first: a notice, a reminder, the list of beacons. */
@Injectable({ providedIn: 'root' })
export class ScreenExit {
  private readonly screens = inject(Screens);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);

  /** Nobody loses his walk to a tap. */
  get isOnWalk(): boolean {
    return this.states.isChildStateOf(State.ZONE_TOUR) && !this.screens.shown?.hasEnded?.();
  }

  /** The user is asked what the back button would ask him. */
  async mayLeave({ siteId, isOnTour }: Goal = {}): Promise<boolean> {
    if (!isOnTour && this.isOnWalk) {
      this.toasts.showShortToast('TOUR_IS_ACTIVE_CANT_LEAVE');
      return false;
    }
    const { params } = this.screens; // those of one visit: the screens of two sites have one and the same state
    if (!((await this.screens.shown?.mayLeave?.(siteId)) ?? true)) return false;
    if (this.screens.params === params) return true;
    // The answer has led to the screen below, or a scan elsewhere meanwhile: that one has a say, too.
    if (this.screens.entered !== this.screens.params) {
      await firstValueFrom(this.screens.viewEvents.pipe(filter(({ name }) => name === 'afterEnter')));
    }
    return this.mayLeave({ siteId, isOnTour });
  }
}
