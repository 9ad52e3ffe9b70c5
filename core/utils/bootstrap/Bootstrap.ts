import { Component, OnInit, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonApp } from '@ionic/angular';
import { Header } from 'core/module/header/Header';
import { SwipeToScan } from 'core/utils/bootstrap/SwipeToScan';
import { LoadingBar } from 'core/utils/loading/LoadingBar';
import { ModalHost } from 'core/utils/modal/ModalHost';
import { ModalService } from 'core/utils/modal/ModalService';
import { ScreenAddress } from 'core/utils/navigation/ScreenAddress';
import { ScreenOutlet } from 'core/utils/navigation/ScreenOutlet';
import { Screens } from 'core/utils/navigation/Screens';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupHost } from 'core/utils/popup/PopupHost';
import { PopupService } from 'core/utils/popup/PopupService';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';

/** The root layout: one bar for the whole app, and below it the screen. */
@Component({
  selector: 'bootstrap',
  imports: [Header, IonApp, LoadingBar, ModalHost, PopupHost, ScreenOutlet, SwipeToScan],
  templateUrl: './Bootstrap.html',
  styleUrl: './Bootstrap.scss',
  host: { '[class.logged-in]': 'loggedIn', '[class.keyboard-shown]': 'keyboard.shown' },
})
export class Bootstrap implements OnInit {
  loggedIn = false;
  readonly keyboard = inject(HardwareStatus).keyboard;
  readonly modals = inject(ModalService);
  readonly popups = inject(PopupService);
  private readonly address = inject(ScreenAddress);

  constructor() {
    const states = inject(StateService);
    inject(Screens)
      .viewEvents.pipe(takeUntilDestroyed())
      .subscribe(({ name, view }) => {
        if (name === 'beforeEnter') this.loggedIn = states.isLoggedIn(view.state.name);
      });
  }

  ngOnInit(): void {
    this.address.start();
  }
}
