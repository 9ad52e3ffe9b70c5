import { Component, Input, OnDestroy, OnInit, inject } from '@angular/core';
import { IonButton, IonIcon, IonSpinner } from '@ionic/angular';
import { addIcons } from 'ionicons';
import {
  batteryHalfOutline,
  bluetoothOutline,
  callOutline,
  caretForwardOutline,
  downloadOutline,
  layersOutline,
  locationOutline,
  logoAndroid,
  notificationsOutline,
  radioOutline,
  settingsOutline,
} from 'ionicons/icons';
import { BootstrapPluginWatcher } from 'core/utils/bootstrap/setup/BootstrapPluginWatcher';
import type { Dependency } from 'core/utils/bootstrap/setup/Dependency';
import type { DependencyGroup } from 'core/utils/bootstrap/setup/DependencyGroup';
import { HookService } from 'core/utils/HookService';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';

addIcons({
  batteryHalfOutline,
  bluetoothOutline,
  callOutline,
  caretForwardOutline,
  downloadOutline,
  layersOutline,
  locationOutline,
  logoAndroid,
  notificationsOutline,
  radioOutline,
  settingsOutline,
});

/** A phone tells of a changed setting a moment after the user is back. */
const BACK_IN_APP_MS = 3000;
const AFTER_CREATION_MS = 500;

/**
 * What keeps the phone from being ready, each with the button that leads to the fix:
 * `<bootstrap-plugin [dependencyGroups]="groups" />`, or over a watcher that runs already.
 */
@Component({
  selector: 'bootstrap-plugin',
  imports: [IonButton, IonIcon, IonSpinner, TranslatePipe],
  templateUrl: './BootstrapPlugin.html',
  styleUrl: './BootstrapPlugin.scss',
})
export class BootstrapPlugin implements OnInit, OnDestroy {
  @Input() dependencyGroups?: DependencyGroup[];
  @Input() dependencyWatcher?: BootstrapPluginWatcher;
  /** Only the group of this name. */
  @Input() groupFilter?: string;
  @Input() onChange?: (allPass: boolean) => void;
  @Input() showResolvedText = false;
  watcher!: BootstrapPluginWatcher;
  private readonly hooks = inject(HookService);
  /** Its button was pressed last. */
  private current?: Dependency;
  private clean: (() => void)[] = [];

  get failedGroups(): DependencyGroup[] {
    return this.watcher.failedGroups.filter(({ name }) => !this.groupFilter || name === this.groupFilter);
  }

  ngOnInit(): void {
    const { APP_PAUSED, APP_RESUMED } = this.hooks.HOOK;
    this.clean = [
      this.hooks.register(APP_PAUSED, () => this.current && (this.current.tempLock = true)),
      this.hooks.register(APP_RESUMED, () => this.waitForPhone()),
    ];
    if (this.dependencyWatcher) {
      this.watcher = this.dependencyWatcher;
    } else {
      this.watcher = new BootstrapPluginWatcher(this.dependencyGroups);
      this.clean.push(this.watcher.start({ onChange: this.onChange }));
    }
    setTimeout(() => this.unlock(), AFTER_CREATION_MS);
  }

  ngOnDestroy(): void {
    for (const step of this.clean) step();
  }

  async action(dependency: Dependency): Promise<void> {
    this.current = dependency;
    try {
      await dependency.resolve.action?.();
    } catch {
      // The text and the button stay.
    }
  }

  private waitForPhone(): void {
    this.current = undefined;
    setTimeout(() => !this.current && this.unlock(), BACK_IN_APP_MS);
  }

  private unlock(): void {
    for (const { failedDependency } of this.watcher.failedGroups) {
      if (failedDependency) failedDependency.tempLock = false;
    }
  }
}
