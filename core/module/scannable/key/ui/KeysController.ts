import { Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular';
import { HeaderTitleElement } from 'core/module/header/HeaderTitleElement';
import { KeyDAO } from 'core/module/scannable/key/KeyDAO';
import { KEY_UPDATED } from 'core/module/scannable/key/KeyHandOver';
import { allKeys, type KeyItem, ownKeys } from 'core/module/scannable/key/keyLists';
import type { KeyRecord, KeyTree } from 'core/module/scannable/key/KeyRecord';
import { KeyScanner } from 'core/module/scannable/key/KeyScanner';
import { IonTreeList } from 'core/module/scannable/key/ui/treeList/IonTreeList';
import { UserDAO } from 'core/module/user/UserDAO';
import { HookService } from 'core/utils/HookService';
import { EmptyList } from 'core/utils/lists/EmptyList';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { SearchField } from 'core/utils/search/SearchField';
import { Time } from 'core/utils/time/Time';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

/** The keys of the branch, or of one site, and above them what the user has. */
@Component({
  selector: 'keys-view',
  imports: [EmptyList, HeaderTitleElement, IonContent, IonTreeList, SearchField, TranslatePipe],
  templateUrl: './KeysView.html',
})
export class KeysController {
  search = '';
  all: KeyItem[] = [];
  own: KeyItem[] = [];
  private readonly hooks = inject(HookService);
  private readonly keys = inject(KeyDAO);
  private readonly keyScanner = inject(KeyScanner);
  private readonly log = inject(Log);
  private readonly states = inject(StateService);
  private readonly time = inject(Time);
  private readonly users = inject(UserDAO);
  private tree?: KeyTree;
  private deregister?: () => void;

  async beforeEnter(): Promise<void> {
    this.deregister?.();
    // First the dialog closes: both at once would freeze a slow phone with many keys.
    this.deregister = this.hooks.register(KEY_UPDATED, () => void this.time.invokeApply(() => this.list()));
    this.search = '';
    const { zoneId } = this.states.getParams<{ zoneId?: number }>();
    this.tree = zoneId ? this.keys.getKeyTreeForZone(zoneId) : await this.loadBranch();
    if (!this.tree) this.log.warn('The key tree is empty');
    this.list();
  }

  beforeLeave(): void {
    this.deregister?.();
  }

  list(search = this.search): void {
    this.search = search;
    const user = this.users.getCurrent();
    this.all = this.tree ? allKeys(this.tree, search) : [];
    this.own = this.tree && user ? ownKeys(this.tree, user.id, search) : [];
  }

  open({ raw }: KeyItem): void {
    this.keyScanner.open(raw as KeyRecord);
  }

  /** On the phone already, unless the app was just restarted. */
  private loadBranch(): Promise<KeyTree | undefined> {
    return this.keys.getKeyTree().catch((error: unknown) => {
      this.log.warn('The keys could not be loaded', error);
      return undefined;
    });
  }
}
