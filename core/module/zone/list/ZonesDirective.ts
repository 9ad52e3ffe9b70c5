import { Component, EventEmitter, Input, OnInit, Output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { businessOutline } from 'ionicons/icons';
import type { Zone } from 'core/module/zone/Zone';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { SearchField } from 'core/utils/search/SearchField';

addIcons({ businessOutline });

/** `<zones [entries]="zones" (choose)="open($event)" />`: sites to choose from. */
@Component({
  selector: 'zones',
  imports: [EmptyList, IonIcon, LongList, SearchField],
  templateUrl: './ZonesDirective.html',
  styles: ':host { display: contents; }',
})
export class ZonesDirective implements OnInit {
  @Input() entries?: Zone[] | null;
  @Output() readonly choose = new EventEmitter<Zone>();
  aZones: Zone[] = [];

  ngOnInit(): void {
    this.sort();
  }

  sort(search = ''): void {
    const found = searchFilter(this.entries ?? [], search, ['name', 'city', 'zip', 'parent.name', 'street']);
    this.aZones = [...found].sort((a, b) => (a.name ?? '').localeCompare(b.name ?? ''));
  }
}
