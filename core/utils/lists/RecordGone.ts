import { Component, Input } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { EmptyList } from 'core/utils/lists/EmptyList';

/**
 * The content of a screen whose record is no longer there: it was taken away while the app was closed.
 * `<record-gone icon="cube-outline" />`
 */
@Component({
  selector: 'record-gone',
  imports: [EmptyList, IonContent],
  template: `
    <ion-content>
      <div class="screen">
        <empty-list [icon]="icon" />
      </div>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class RecordGone {
  @Input({ required: true }) icon!: string;
}
