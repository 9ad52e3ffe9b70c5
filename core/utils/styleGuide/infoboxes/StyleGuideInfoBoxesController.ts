/*
 * Supplies the page of info boxes with filler text, the colours and a map with two points. Both
 * points are made by place, which adds a common radius and icon, and are then handed to the
 * POIManager.
 */
import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { Color } from 'core/utils/Color';
import { GoogleMap } from 'core/utils/map/GoogleMap';
import { MapIcons } from 'core/utils/map/MapIcons';
import { POIManager } from 'core/utils/map/POIManager';
import { PointOfInterest } from 'core/utils/map/PointOfInterest';
import { ProgressBar } from 'core/utils/progress/ProgressBar';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';

@Component({
  selector: 'style-guide-info-boxes-view',
  imports: [GoogleMap, HeaderTitleElement, IonContent, IonIcon, ProgressBar],
  templateUrl: './StyleGuideInfoBoxesView.html',
  styles: '.map { height: 300px; }',
})
export class StyleGuideInfoBoxesController {
  /**
   * Has to stand above points: fields are initialised in their order, and place already reads the
   * icons while points is being built.
   */
  private readonly icons = inject(MapIcons);
  readonly points = new POIManager({
    POIs: [
      this.place({ latitude: 51.3072, longitude: 9.5355, label: 'Tor', checked: true }),
      this.place({ latitude: 51.3069, longitude: 9.5368, label: 'Stellplatz' }),
    ],
  });

  readonly text = LoremIpsum;
  /**
   * Read from Color itself, so a colour added there is included without a change here.
   */
  readonly colours = Object.values(Color);

  /**
   * The given fields are spread last and win over the defaults: both points above get a radius of
   * 25, but one that brings its own radius would keep it.
   */
  private place(fields: Partial<PointOfInterest>): PointOfInterest {
    return new PointOfInterest({ radius: 25, icon: this.icons.ICON.PIN_POI, ...fields });
  }
}
