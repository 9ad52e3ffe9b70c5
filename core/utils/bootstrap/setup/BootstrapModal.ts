import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { alertCircle, cogOutline } from 'ionicons/icons';
import { HeaderEntry } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { BootstrapPluginWatcher } from 'core/utils/bootstrap/setup/BootstrapPluginWatcher';
import { SetupDialog } from 'core/utils/bootstrap/setup/SetupDialog';
import { Color } from 'core/utils/Color';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';
import { SETUP_GROUPS } from 'core/utils/tokens/SETUP_GROUPS';

addIcons({ alertCircle, cogOutline });

/** Login and first screen come first. */
const DELAY_MS = 3000;
const NAME = 'BootstrapModal';

/** Leads each user, after the login, through whatever the phone still lacks for his work. */
@Injectable({ providedIn: 'root' })
export class BootstrapModal {
  private readonly groups = inject(SETUP_GROUPS);
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly modals = inject(ModalService);
  private readonly entry = new HeaderEntry({
    icon: 'cog-outline',
    label: 'SETUP_SHORT',
    priority: Priority.VERY_HIGH,
    notification: { icon: 'alert-circle', color: Color.ENERGIZED },
    open: () => this.watcher && this.openModal(this.watcher),
  });
  private watcher?: BootstrapPluginWatcher;
  private isOpen = false;

  init(): void {
    this.hooks.register(this.hooks.HOOK.LOGIN_COMPLETE, () => this.start());
    this.hooks.register(this.hooks.HOOK.RESET_APP, () => this.header.remove(this.entry));
  }

  openModal(watcher: BootstrapPluginWatcher): void {
    void this.modals.create({
      component: SetupDialog,
      name: NAME,
      scopeParams: watcher,
      backdropClickToClose: false,
      fnOnClose: () => (this.isOpen = false),
    });
    this.isOpen = true;
  }

  closeModal(): void {
    this.modals.close({ name: NAME });
  }

  private start(): void {
    const watcher = new BootstrapPluginWatcher(this.groups());
    this.watcher = watcher;
    watcher.start({ delay: DELAY_MS, onChange: (allPass) => this.onChange(allPass, watcher) });
  }

  private onChange(allPass: boolean, watcher: BootstrapPluginWatcher): void {
    if (allPass) {
      this.closeModal();
      this.header.remove(this.entry);
    } else {
      this.header.add(this.entry);
      if (!this.isOpen) this.openModal(watcher);
    }
  }
}

/** Start-up step. */
export function startSetup(): void {
  service(BootstrapModal).init();
}
