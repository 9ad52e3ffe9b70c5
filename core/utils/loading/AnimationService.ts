import { Injectable, inject } from '@angular/core';
import { BackButtonService } from 'core/utils/BackButtonService';
import { LoadingRecord, ProgressFigures } from 'core/utils/loading/LoadingRecord';
import { Log } from 'core/utils/log/Log';
import { Screens } from 'core/utils/navigation/Screens';
import { optionalService, service } from 'core/utils/service';
import { NFC } from 'core/utils/tokens/NFC';

const FLEETING_MS = 300;

/**
 * Tells the user that the app is busy: with the bar at the top edge alone, or with a transition, which also covers the
 * screen with the wait popup. Nothing nests: one `stopTransition` ends a transition however often it was started.
 */
@Injectable({ providedIn: 'root' })
export class AnimationService {
  private readonly log = inject(Log);
  /** The bar at the top edge runs. */
  barRunning = false;
  /** The open wait popup, or nothing. */
  loadingCtrl: LoadingRecord | null = null;
  private transitionLocked = false;

  /** Every change of screen is a transition, until the new screen is there or the change has failed. */
  followScreens(screens: Screens): void {
    screens.start.subscribe(() => this.startTransition());
    screens.viewEvents.subscribe(({ name }) => {
      if (name === 'enter') this.stopTransition();
    });
    screens.error.subscribe(() => this.stopTransition());
  }

  startLoading(): void {
    if (this.transitionLocked) this.log.debug('Transition locked, can not start');
    else this.barRunning = true;
  }

  startBackdrop(): void {
    this.startLoading();
  }

  stopLoading(): void {
    this.log.debug('Stop loading');
    if (this.transitionLocked) this.log.debug('Transition locked, can not stop');
    else this.complete();
  }

  startTransition(): void {
    this.openTransition();
    service(BackButtonService).lock();
    optionalService(NFC)?.lock();
  }

  /** Ends by itself and leaves back button and tag reading alone. Returns the timer that ends it. */
  startFleetingTransition(ms = FLEETING_MS): ReturnType<typeof setTimeout> {
    this.openTransition();
    return setTimeout(() => this.stopTransition(), ms);
  }

  stopTransition(): void {
    this.transitionLocked = false;
    this.complete();
    service(BackButtonService).unlock();
    optionalService(NFC)?.unlock();
  }

  changeTitle(key: string): void {
    if (this.loadingCtrl) this.loadingCtrl.title = key;
  }

  changeSubtitle(key: string | null): void {
    if (this.loadingCtrl) this.loadingCtrl.subTitle = key ?? undefined;
  }

  /** Shows figures in the wait popup, after `delay` milliseconds if given. Called again for every new figure. */
  showProgress(config?: ProgressFigures & { delay?: number }): void {
    const popup = this.loadingCtrl;
    if (!popup || !config) return;
    const { delay, ...figures } = config;
    if (delay) setTimeout(() => this.loadingCtrl && (this.loadingCtrl.showProgress = true), delay);
    else popup.showProgress = true;

    Object.assign(popup, figures);
    const { done, total } = figures;
    if (figures.percent === undefined && done !== undefined && total !== undefined) {
      popup.percent = Number(total) ? Math.round((Number(done) / Number(total)) * 100) : 0;
    }
  }

  showAbortButton(abort?: () => void): void {
    if (this.loadingCtrl && abort) this.loadingCtrl.abort = abort;
  }

  hideAbortButton(): void {
    delete this.loadingCtrl?.abort;
  }

  private openTransition(): void {
    if (this.transitionLocked) {
      this.log.debug('Transition locked, can not start');
      return;
    }
    this.barRunning = true;
    this.transitionLocked = true;
    this.loadingCtrl = {};
  }

  private complete(): void {
    this.barRunning = false;
    this.loadingCtrl = null;
  }
}

/** Start-up step. */
export function startScreenTransitions(): void {
  service(AnimationService).followScreens(service(Screens));
}
