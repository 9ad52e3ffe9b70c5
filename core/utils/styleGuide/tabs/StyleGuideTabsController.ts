/*
 * Supplies a tab bar with six sample tabs: with icons, badges, footer buttons, one that opens at
 * its end, and two that start hidden. SampleTab adds to the Tab of the bar the text and buttons of
 * its page, so one object describes both. tab holds the current one, and switchLastTabs shows or
 * hides the last two.
 */
import { Component } from '@angular/core';
import { IonButton, IonContent, IonFooter } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  chatbubbles,
  chatbubblesOutline,
  checkmark,
  document,
  documentOutline,
  image,
  imageOutline,
  list,
  listOutline,
  star,
  starOutline,
  time,
  timeOutline,
} from 'ionicons/icons';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { LoremIpsum } from 'core/utils/styleGuide/LoremIpsum';
import { Tab, TabBar } from 'core/utils/tabs/TabBar';

addIcons({
  chatbubbles,
  chatbubblesOutline,
  checkmark,
  document,
  documentOutline,
  image,
  imageOutline,
  list,
  listOutline,
  star,
  starOutline,
  time,
  timeOutline,
});

interface SampleTab extends Tab {
  text: string;
  /**
   * Labels of the footer buttons; an empty array, not undefined, for a tab that has none.
   */
  buttons: string[];
}

@Component({
  selector: 'style-guide-tabs-view',
  imports: [HeaderTitleElement, IonButton, IonContent, IonFooter, TabBar],
  templateUrl: './StyleGuideTabsView.html',
})
export class StyleGuideTabsController {
  /**
   * The order matters: the first tab is the one that is open at the start, and switchLastTabs
   * counts from the front.
   */
  readonly tabs: SampleTab[] = [
    { title: 'Mit Icon', icon: 'star-outline', badge: 'checkmark', text: `Tab 1: ${LoremIpsum.long}`, buttons: [] },
    { title: 'Mit Badge', icon: 'list-outline', badge: 1, text: 'Tab 2', buttons: [] },
    {
      title: 'Mit Footer',
      icon: 'document-outline',
      text: `Tab 3: ${LoremIpsum.long}`,
      buttons: ['Footer-Button'],
    },
    {
      title: 'Mit 2x Footer',
      icon: 'image-outline',
      text: `Tab 4: ${LoremIpsum.long}`,
      buttons: ['Footer-Button 1', 'Footer-Button 2'],
    },
    {
      title: 'Vom Ende her',
      icon: 'chatbubbles-outline',
      badge: 12,
      opensAt: 'end',
      isHidden: true,
      text: `Tab 5: ${LoremIpsum.long}`,
      buttons: [],
    },
    { title: 'Änderungen', icon: 'time-outline', isHidden: true, text: 'Tab 6', buttons: [] },
  ];
  /**
   * The same object as in tabs, not a copy, so a change to the tab is seen through both.
   */
  tab = this.tabs[0];

  /** As for a user who may see more than others. */
  switchLastTabs(): void {
    // slice copies the array but not the tabs, so the flags in tabs themselves change. Index 4 is
    // the fifth tab: both start hidden, the first call shows them and the second hides them again.
    // A tab inserted further ahead would shift which ones are meant.
    for (const tab of this.tabs.slice(4)) tab.isHidden = !tab.isHidden;
  }
}
