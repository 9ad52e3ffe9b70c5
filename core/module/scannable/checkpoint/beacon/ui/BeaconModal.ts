import { Injectable, inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { bluetoothOutline, radioOutline } from 'ionicons/icons';
import { HeaderEntry, type HeaderNotification } from 'core/module/header/HeaderEntry';
import { HeaderService } from 'core/module/header/HeaderService';
import { BeaconDAO } from 'core/module/scannable/checkpoint/beacon/BeaconDAO';
import { BeaconScanner } from 'core/module/scannable/checkpoint/beacon/BeaconScanner';
import { BeaconDialog } from 'core/module/scannable/checkpoint/beacon/ui/BeaconDialog';
import { Color } from 'core/utils/Color';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { ModalService } from 'core/utils/modal/ModalService';
import { Priority } from 'core/utils/Priority';
import { service } from 'core/utils/service';

addIcons({ bluetoothOutline, radioOutline });

/** The entry of the bar that tells how many beacons the phone hears. */
@Injectable({ providedIn: 'root' })
export class BeaconModal {
  private readonly beacons = inject(BeaconDAO);
  private readonly config = inject(Config);
  private readonly header = inject(HeaderService);
  private readonly hooks = inject(HookService);
  private readonly modals = inject(ModalService);
  private readonly scanner = inject(BeaconScanner);
  private readonly searching: HeaderNotification = { icon: 'radio-outline', color: Color.CALM, flash: true };
  private readonly count: HeaderNotification = { color: Color.BALANCED, flash: true };
  private readonly entry = new HeaderEntry({
    label: 'Beacons',
    icon: 'bluetooth-outline',
    open: () => this.openModal(),
  });
  private clean: (() => void)[] = [];

  init(): void {
    const { LOGIN_COMPLETE, RESET_APP } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, () => this.addHeader());
    this.hooks.register(RESET_APP, () => this.remove());
  }

  /** For whoever has beacons to hear. */
  addHeader(): void {
    const isWanted = this.beacons.list().length && !this.config.stage.dev.disable.beacons;
    if (!isWanted || this.header.exists(this.entry)) return;
    this.header.add(this.entry);
    this.updateNotification();
    const { BEACON_ADDED, BEACON_REMOVED } = this.hooks.HOOK;
    const update = () => this.updateNotification();
    this.clean = [BEACON_ADDED, BEACON_REMOVED].map((hook) => this.hooks.register(hook, update));
  }

  private openModal(): void {
    void this.modals.create({ component: BeaconDialog, name: 'BeaconModal', backdropClickToClose: false });
  }

  private updateNotification(): void {
    const inRange = this.scanner.aList.length;
    this.entry.priority = inRange ? Priority.HIGH : Priority.MEDIUM;
    this.entry.notification = inRange ? this.count : this.searching;
    this.count.number = inRange;
  }

  private remove(): void {
    this.header.remove(this.entry);
    for (const step of this.clean.splice(0)) step();
  }
}

/** Start-up step. */
export function startBeaconModal(): void {
  service(BeaconModal).init();
}
