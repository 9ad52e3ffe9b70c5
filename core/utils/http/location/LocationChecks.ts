import { Component, OnDestroy, inject } from '@angular/core';
import { IonButton, IonContent, IonIcon } from '@ionic/angular';
import { addIcons } from 'ionicons';
import { locationOutline } from 'ionicons/icons';
import { HookService } from 'core/utils/HookService';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { Platform } from 'core/utils/platform/Platform';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';
import { TranslatePipe } from 'core/utils/translation/TranslatePipe';
import { KeyOrText } from 'core/utils/translation/translate';

addIcons({ locationOutline });

/** Take the place of the general texts. */
export interface LocationTexts {
  denied?: KeyOrText;
  notAuthorized?: KeyOrText;
  notEnabled?: KeyOrText;
}

interface Check {
  text: KeyOrText;
  button?: KeyOrText;
  mend?: () => Promise<unknown>;
}

/** What stands between the app and the phone's location, one thing after the other. */
@Component({
  selector: 'location-checks',
  imports: [IonButton, IonContent, IonIcon, ModalHeader, TranslatePipe],
  templateUrl: './LocationChecks.html',
})
export class LocationChecks implements OnDestroy {
  readonly modal = inject<ModalHandle<LocationTexts, boolean>>(ModalHandle);
  failing?: Check;
  private readonly diagnostics = inject(DiagnosticService);
  private readonly location = inject(HardwareStatus).location;
  private readonly platform = inject(Platform);
  private readonly watcher = inject(HardwareWatcher);
  private readonly deregister: () => void;

  constructor() {
    const hooks = inject(HookService);
    this.watcher.tests.location.enabled.fastRefreshPace = true;
    this.deregister = hooks.register(hooks.HOOK.TICK, () => this.check(), { foregroundOnly: true });
    this.check();
  }

  ngOnDestroy(): void {
    this.watcher.tests.location.enabled.fastRefreshPace = false;
    this.deregister();
  }

  mend(): void {
    this.failing?.mend?.().catch(() => undefined); // the text and the button stay
  }

  private check(): void {
    this.failing = this.findFailing();
    if (!this.failing) this.modal.close(true);
  }

  private findFailing(): Check | undefined {
    const { denied, notAuthorized, notEnabled } = this.modal.p;
    if (this.location.denied) return { text: denied ?? 'LOCATION_SERVICES_DENIED_BY_USER' };
    if (!this.location.authorized) {
      return {
        text: notAuthorized ?? 'LOCATION_SERVICES_NOT_AUTHORIZED',
        button: 'AUTHORIZE',
        mend: () => this.diagnostics.requestLocationAuthorization(),
      };
    }
    if (!this.platform.isAndroid || this.location.enabled) return undefined;
    return {
      text: notEnabled ?? 'LOCATION_SERVICES_NOT_ENABLED',
      button: 'OPEN_SETTINGS_SHORT',
      mend: () => this.diagnostics.switchToLocationSettings(),
    };
  }
}
