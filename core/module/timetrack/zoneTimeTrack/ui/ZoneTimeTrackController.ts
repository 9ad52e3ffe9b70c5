/*
 * Gives the template the site, the right to clock, the clock's actions and the list of times. The
 * site is read once, when the component is created, and the actions and the list stay bound to it.
 * Without a site the DAO takes the one that is current at the call.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { globeOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { TimeTrackEditor } from 'core/module/timetrack/editor/TimeTrackEditor';
import { TimeTrackPreview } from 'core/module/timetrack/preview/TimeTrackPreview';
import { TimeTrackProtocol } from 'core/module/timetrack/protocol/TimeTrackProtocol';
import { ZoneTimeTrackDAO } from 'core/module/timetrack/zoneTimeTrack/ZoneTimeTrackDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ globeOutline });

/** Where a guard clocks the time that he spends on the site. */
@Component({
  selector: 'zone-time-track-view',
  imports: [
    HeaderTitleElement,
    IonContent,
    IonIcon,
    TimeTrackEditor,
    TimeTrackPreview,
    TimeTrackProtocol,
    TranslatePipe,
  ],
  templateUrl: './ZoneTimeTrackView.html',
  styles: '.card-head { margin-bottom: var(--qlm-space) }',
})
export class ZoneTimeTrackController {
  readonly oZone = inject(ZoneDAO).getCurrent();
  /**
   * False as well when nobody is logged in or the user has no permissions object.
   */
  readonly mayClock = !!inject(UserDAO).getCurrent()?.permissions?.zoneTimeTrack;
  private readonly times = inject(ZoneTimeTrackDAO);
  /**
   * Fields are set from top to bottom: oZone and times must stand above this one.
   */
  readonly clock = this.times.clockOf(this.oZone);
  readonly fnFetch = () => this.times.list(this.oZone);
  /**
   * The name must be the one that the DAO's list passes to makeCancellable.
   */
  readonly fnAbort = () => this.times.cancel('list');
}
