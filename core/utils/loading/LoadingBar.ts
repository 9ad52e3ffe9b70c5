import { AfterViewInit, Component, ElementRef, inject } from '@angular/core';
import { IonButton, IonIcon, IonSpinner } from '@ionic/angular';
import { AnimationService } from 'core/utils/loading/AnimationService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

export const PROGRESS_BAR_COLOR = '#94007d';
export const PROGRESS_BAR_HEIGHT = 5;

/** Shows what `AnimationService` tells: the bar at the top edge, and the wait popup over everything else. */
@Component({
  selector: 'loading-bar',
  imports: [IonButton, IonIcon, IonSpinner, TranslatePipe],
  templateUrl: './LoadingBar.html',
  styleUrl: './LoadingBar.scss',
})
export class LoadingBar implements AfterViewInit {
  readonly animation = inject(AnimationService);
  readonly color = PROGRESS_BAR_COLOR;
  readonly height = PROGRESS_BAR_HEIGHT;
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** Popups stand outside of `ion-app`: an alarm can be answered also while the app is busy. */
  ngAfterViewInit(): void {
    this.element.closest('ion-app')?.addEventListener('click', (event) => this.keepOut(event), true);
  }

  /** Taps land on the backdrop; this stops the Enter key on the button that has the focus. */
  private keepOut(event: Event): void {
    if (!this.animation.loadingCtrl || this.element.contains(event.target as Node)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }
}
