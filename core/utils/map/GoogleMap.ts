/*
 * Wraps the native map in a component and finds out whether this phone can show one. The checks
 * run once, when the component is created, and their results are plain fields for the template.
 * The inputs describe what the map shows, and `update` leads to the dialog for newer Play
 * Services.
 */
import { Component, EventEmitter, Input, Output, inject } from '@angular/core';
import { IonButton, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { downloadOutline } from 'ionicons/icons';
import { LocationService } from 'core/utils/geolocation/LocationService';
import { PlayServicesPlugin } from 'core/utils/geolocation/PlayServicesPlugin';
import type { Position } from 'core/utils/geolocation/Position';
import { NativeMap, type MapMode } from 'core/utils/map/NativeMap';
import { NativeMapPlugin } from 'core/utils/map/NativeMapPlugin';
import type { POIManager } from 'core/utils/map/POIManager';
import { Platform } from 'core/utils/platform/Platform';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

// Ionicons finds an icon by name only after it has been registered.
addIcons({ downloadOutline });

/** `<google-map [poiManager]="points" mode="navigation" />`: a map, or why this phone has none. */
@Component({
  selector: 'google-map',
  imports: [IonButton, IonIcon, NativeMap, TranslatePipe],
  templateUrl: './GoogleMap.html',
  styles: ':host { display: block; height: 100%; }',
})
export class GoogleMap {
  @Input() poiManager?: POIManager;
  @Input() mode: MapMode = 'navigation';
  @Input() animate?: boolean;
  @Input() position?: Position;
  /**
   * Named after the input plus "Change", which lets a parent bind `[(position)]` in both
   * directions.
   */
  @Output() readonly positionChange = new EventEmitter<Position>();
  readonly isBrowser = inject(Platform).isBrowser;
  /**
   * Needs both the plugin and a ready Google API. It is not evaluated again, so a change shows
   * only in a newly created component.
   */
  readonly useNativeMap = inject(NativeMapPlugin).isInstalled() && inject(LocationService).googleApiReady();
  private readonly playServices = inject(PlayServicesPlugin);

  update(): void {
    void this.playServices.showUpdateDialog();
  }
}
