/*
 * Shows the button colours and can fill the header with five sample entries. fillHeader adds them
 * to the HeaderService, and ngOnDestroy takes the same objects out again, so that they do not
 * outlive the page.
 */
import { Component, OnDestroy, inject } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { cameraOutline, timeOutline } from 'ionicons/icons';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';

addIcons({ cameraOutline, timeOutline });

@Component({
  selector: 'style-guide-buttons-view',
  imports: [HeaderTitleElement, IonButton, IonContent, IonIcon],
  templateUrl: './StyleGuideButtonsView.html',
})
export class StyleGuideButtonsController implements OnDestroy {
  readonly colours = [
    'light',
    'stable',
    'positive',
    'calm',
    'balanced',
    'energized',
    'assertive',
    'royal',
    'dark',
  ] as const;
  private readonly header = inject(HeaderService);
  /**
   * Made once for each component, so that add and remove get the same objects. The alarm alone has
   * a priority and a pill; the other four differ only in their label.
   */
  private readonly entries = [
    new HeaderEntry({ label: 'ALARM', icon: 'time-outline', priority: 40, pill: '14:59' }),
    ...['SETUP_SHORT', 'CASES', 'MEMOS', 'WORK_TIME_SHORT'].map(
      (label) => new HeaderEntry({ label, icon: 'time-outline', notification: { number: 12, color: 'energized' } }),
    ),
  ];

  /**
   * Runs also when fillHeader was never called; remove then gets entries that were never added.
   */
  ngOnDestroy(): void {
    for (const entry of this.entries) this.header.remove(entry);
  }

  /** On a busy day. What has no room stands in the menu. */
  fillHeader(): void {
    for (const entry of this.entries) this.header.add(entry);
  }
}
