import { Component, Input, OnChanges, SimpleChanges, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { HeaderTitle } from 'core/module/header/HeaderTitle';
import { Screens } from 'core/utils/navigation/Screens';
import { ScreenView } from 'core/utils/navigation/ScreenView';

/** Gives the bar the title of the screen that it stands in, as long as that screen is the one shown. */
@Component({ selector: 'header-title', template: '' })
export class HeaderTitleElement implements OnChanges {
  /** Translated already. */
  @Input() main?: string | null;
  /** Translation key. */
  @Input() secondary?: string | null;
  private readonly view = inject(ScreenView, { optional: true });
  private shown = false;

  constructor() {
    // Heard before the screen itself does, so that a title which it sets on its own stays.
    inject(Screens)
      .viewEvents.pipe(takeUntilDestroyed())
      .subscribe(({ name, view }) => {
        if (name !== 'beforeEnter') return;
        this.shown = view === this.view;
        this.writeMain();
        this.writeSecondary();
      });
  }

  /** The part that has not changed may come from the screen itself by now, such as the name of a tab. */
  ngOnChanges({ main, secondary }: SimpleChanges): void {
    // The bar has been drawn already in this refresh.
    queueMicrotask(() => {
      if (main) this.writeMain();
      if (secondary) this.writeSecondary();
    });
  }

  private writeMain(): void {
    if (this.shown && this.main) HeaderTitle.main = this.main;
  }

  private writeSecondary(): void {
    if (this.shown) HeaderTitle.secondary = this.secondary ?? undefined;
  }
}
