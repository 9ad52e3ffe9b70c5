import { Component, OnInit, inject } from '@angular/core';
import { IonApp } from '@ionic/angular';
import { LoadingBar } from 'core/utils/loading/LoadingBar';
import { ScreenAddress } from 'core/utils/navigation/ScreenAddress';
import { ScreenOutlet } from 'core/utils/navigation/ScreenOutlet';

/** The root layout: one bar for the whole app, and below it the screen. */
@Component({
  selector: 'bootstrap',
  imports: [IonApp, LoadingBar, ScreenOutlet],
  templateUrl: './Bootstrap.html',
  styleUrl: './Bootstrap.scss',
})
export class Bootstrap implements OnInit {
  private readonly address = inject(ScreenAddress);

  ngOnInit(): void {
    this.address.start();
  }
}
