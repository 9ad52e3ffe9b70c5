import { NgComponentOutlet } from '@angular/common';
import { Component, Injector, inject } from '@angular/core';
import { IonButton } from '@ionic/angular';
import { TakeFocus } from 'core/utils/modal/TakeFocus';
import { PopupHandle } from 'core/utils/popup/PopupHandle';
import { PopupService } from 'core/utils/popup/PopupService';

/** Draws the open popups, above everything else: an alarm must be seen and answered also while the app is busy. */
@Component({
  selector: 'popup-host',
  imports: [IonButton, NgComponentOutlet, TakeFocus],
  templateUrl: './PopupHost.html',
  styleUrl: './PopupHost.scss',
})
export class PopupHost {
  readonly popups = inject(PopupService);
  private readonly injector = inject(Injector);
  private readonly injectors = new WeakMap<PopupHandle, Injector>();

  /** Lets the component of a popup find its handle. One for each popup, or it would be built again and again. */
  injectorOf(popup: PopupHandle): Injector {
    const known = this.injectors.get(popup);
    if (known) return known;
    const injector = Injector.create({
      parent: this.injector,
      providers: [{ provide: PopupHandle, useValue: popup }],
    });
    this.injectors.set(popup, injector);
    return injector;
  }
}
