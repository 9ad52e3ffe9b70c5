/*
 * Holds the state of the page with the sample lists: three rows, the search text with the field it
 * applies to, and the marked row. There are no methods, so search and marked change only through
 * outside assignments such as template bindings.
 */
import { Component } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { globeOutline, locationOutline, peopleOutline } from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { SearchFilterPipe } from 'core/utils/filters/SearchFilterPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { TapRow } from 'core/utils/lists/TapRow';
import { SearchField } from 'core/utils/search/SearchField';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { TextTruncate } from 'core/utils/truncate/TextTruncate';

addIcons({ globeOutline, locationOutline, peopleOutline });

@Component({
  selector: 'style-guide-list-view',
  imports: [
    EmptyList,
    HeaderTitleElement,
    IonContent,
    IonIcon,
    SearchField,
    SearchFilterPipe,
    TapRow,
    TextTruncate,
    TranslatePipe,
  ],
  templateUrl: './StyleGuideListView.html',
})
export class StyleGuideListController {
  readonly text = LoremIpsum;
  readonly list = [{ name: 'Eins' }, { name: 'Zwei' }, { name: 'Drei' }];
  /**
   * Has to match the property name in list; as a plain string it is not checked by the compiler.
   */
  readonly searched = ['name'];
  search = '';
  /**
   * Starts with the row 'Zwei', the very object from list, so that a comparison by identity finds
   * it. Needs list to be initialised before it.
   */
  marked = this.list[1];
}
