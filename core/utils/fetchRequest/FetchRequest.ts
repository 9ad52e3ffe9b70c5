import { Component, ElementRef, Input, NgZone, OnDestroy, OnInit, inject, numberAttribute } from '@angular/core';
import { IonButton, IonIcon, IonSpinner } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { refreshOutline } from 'ionicons/icons';
import * as _ from 'core/utils/_';
import { FloatingPlace } from 'core/utils/fetchRequest/FloatingPlace';
import { Time } from 'core/utils/time/Time';
import { ToastService } from 'core/utils/toast/ToastService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ refreshOutline });

/** Lets the screen finish its own set-up. */
const START_MS = 50;

/**
 * Stands at the end of a list that comes from the server: loads it again, or gives up.
 *
 *     <fetch-request [fnFetch]="fetch" [fnAbort]="abort" [fetchOnLoad]="true" [hoverButton]="true" />
 *
 * The functions are called without the screen: write them as arrow functions.
 */
@Component({
  selector: 'fetch-request',
  imports: [IonButton, IonIcon, IonSpinner, TranslatePipe],
  templateUrl: './FetchRequest.html',
  styleUrl: './FetchRequest.scss',
})
export class FetchRequest implements OnInit, OnDestroy {
  /** Gets true when the user asked for it. */
  @Input() fnFetch?: (isReload?: true) => unknown;
  /** Without it nothing is shown. */
  @Input() fnAbort?: () => unknown;
  /** Gives the promise of a fetch that others have started, if one runs. */
  @Input() fnCheck?: () => unknown;
  @Input() fetchOnLoad = false;
  /** Keeps a second button in sight while the end of the list is not. */
  @Input() hoverButton = false;
  /** In pixels, from the lower and from the right edge. */
  @Input({ transform: (value: unknown) => numberAttribute(value, 0) }) hoverButtonVertOffset = 0;
  @Input({ transform: (value: unknown) => numberAttribute(value, 0) }) hoverButtonHorOffset = 0;
  running?: Promise<void>;
  /** Where the second button stands, in pixels below the upper edge of this element; not set while it is hidden. */
  floatingTop?: number;
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly time = inject(Time);
  private readonly toasts = inject(ToastService);
  private readonly zone = inject(NgZone);
  private readonly starts: ReturnType<typeof setTimeout>[] = [];
  private place?: FloatingPlace;
  private isGone = false;

  ngOnInit(): void {
    if (this.fetchOnLoad) this.starts.push(setTimeout(() => this.follow(this.fnFetch?.()), START_MS));
    if (this.fnCheck) this.starts.push(setTimeout(() => this.follow(this.fnCheck?.()), START_MS));
    if (this.hoverButton)
      this.place = this.zone.runOutsideAngular(() => new FloatingPlace(this.element, () => this.moved()));
  }

  ngOnDestroy(): void {
    this.isGone = true;
    for (const start of this.starts) clearTimeout(start);
    this.place?.forget();
  }

  updateOrAbort(): void {
    if (this.running) this.fnAbort?.();
    else this.follow(this.fnFetch?.(true), true);
  }

  private follow(request: unknown, isReload = false): void {
    if (!_.isPromise(request)) return;
    const running = Promise.resolve(request)
      .then(
        () => isReload && this.toasts.showShortToast('UPDATED'),
        // Whoever has left the list has ended its load.
        () => this.isGone || this.toasts.showShortToast('NO_CONNECTION'),
      )
      .then(() => {
        if (this.running === running) this.running = undefined;
      });
    this.running = running;
  }

  /** The button keeps out of the way while the user scrolls. */
  private moved(): void {
    if (this.floatingTop !== undefined) this.zone.run(() => (this.floatingTop = undefined));
    this.time.waitForLast('fetchRequest', () => {
      const top = this.place?.find(this.hoverButtonVertOffset);
      if (top !== undefined) this.zone.run(() => (this.floatingTop = top));
    });
  }
}
