import { Component, inject } from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { addOutline, chevronDown, refreshOutline } from 'ionicons/icons';
import { type AdminKeysParams, AdminKeysPreloader } from 'core/module/admin/keys/AdminKeysPreloader';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import type { KeyRecord } from 'core/module/scannable/key/KeyRecord';
import { keysIn } from 'core/module/scannable/key/keyTree';
import { KEY_ICONS } from 'core/module/scannable/key/ui/keyIcons';
import * as _ from 'core/utils/_';
import { searchFilter } from 'core/utils/filters/SearchFilterPipe';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { LongList } from 'core/utils/lists/LongList';
import { TapRow } from 'core/utils/lists/TapRow';
import { State } from 'core/utils/navigation/State';
import { StateService } from 'core/utils/navigation/StateService';
import { SearchField } from 'core/utils/search/SearchField';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({ addOutline, chevronDown, refreshOutline });

const SEARCHED = ['name', 'keyNumber', 'identifier', 'description'];

/** All keys: first those that still need a tag. */
@Component({
  selector: 'admin-keys-view',
  imports: [EmptyList, HeaderTitleElement, IonContent, IonIcon, LongList, SearchField, TapRow, TranslatePipe],
  templateUrl: './AdminKeysView.html',
})
export class AdminKeysController {
  aKeys: KeyRecord[] = [];
  aKeysRegistered: KeyRecord[] = [];
  aKeysUnregistered: KeyRecord[] = [];
  search = '';
  bAddedKeyListCollapsed = true;
  readonly icons = KEY_ICONS;
  private readonly preloader = inject(AdminKeysPreloader);
  private readonly states = inject(StateService);
  /** As the user has chosen by hand. */
  private isFolded = true;

  beforeEnter(): void {
    void this.init();
  }

  async init(refresh = false): Promise<void> {
    [this.aKeys, this.aKeysRegistered, this.aKeysUnregistered] = [[], [], []];
    this.bAddedKeyListCollapsed = true;
    const params = this.states.getParams<AdminKeysParams>();
    if (refresh || !params.keys) {
      await this.preloader.fetch(params, { direction: 'forward' }).catch(() => undefined); // the user was told
    }
    // Keys on a ring may stand only below it.
    const keys = _.removeDuplicatesById([...keysIn({ keys: params.keys?.keys ?? [] })]);
    this.aKeys = keys.sort((a, b) => (a.name ?? '').localeCompare(b.name ?? ''));
    [this.aKeysRegistered, this.aKeysUnregistered] = _.partition(this.aKeys, hasTag);
  }

  found(keys: KeyRecord[]): KeyRecord[] {
    return searchFilter(keys, this.search, SEARCHED);
  }

  /** Whatever was found is seen. */
  searchChanged(search: string): void {
    this.search = search;
    this.bAddedKeyListCollapsed = !search.trim() && this.isFolded;
  }

  toggleAddedKeyList(): void {
    this.bAddedKeyListCollapsed = this.isFolded = !this.bAddedKeyListCollapsed;
  }

  selectKey(keyId: number): void {
    const key = this.aKeys.find(({ id }) => id === keyId);
    void this.states.go(State.ADMIN_ASSIGN_CHECKPOINT_TO_KEY, { keyId, key });
  }
}

function hasTag({ identifier }: KeyRecord): boolean {
  return !!identifier?.trim();
}
