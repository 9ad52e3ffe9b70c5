import { Injectable, inject } from '@angular/core';
import type { LocationTexts } from 'core/utils/geolocation/LocationSetup';
import { LocationChecks } from 'core/utils/http/location/LocationChecks';
import { ModalService } from 'core/utils/modal/ModalService';
import { Platform } from 'core/utils/platform/Platform';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { Time } from 'core/utils/time/Time';

const READY_WITHIN_MS = 2000;

/** Asks for what is missing before the app may tell where something was done. */
@Injectable({ providedIn: 'root' })
export class CaseTrackerPermissionModal {
  private readonly modals = inject(ModalService);
  private readonly platform = inject(Platform);
  private readonly status = inject(HardwareStatus);
  private readonly time = inject(Time);
  /** Of several requests at once only the first one asks. */
  private answer?: Promise<boolean | undefined>;

  /** Resolves with true when the location may be used, with nothing when the user does not want it. */
  async show(texts: LocationTexts = {}): Promise<true | undefined> {
    if (this.isGiven()) return true;
    this.answer ??= this.ask(texts).finally(() => (this.answer = undefined));
    if (!(await this.answer)) return undefined;
    // The phone tells of the permission a moment later.
    await this.time.wait(() => this.status.location.ready, READY_WITHIN_MS).catch(() => undefined);
    return true;
  }

  /** Without a question. */
  isGiven(): boolean {
    return !!this.status.location.ready || this.platform.isBrowser;
  }

  private ask(texts: LocationTexts): Promise<boolean | undefined> {
    const answer = this.modals.ask<LocationTexts, boolean>({
      component: LocationChecks,
      name: 'CaseTrackerPermissionModal',
      scopeParams: texts,
      backdropClickToClose: false,
      preventCloseOnScan: true,
    });
    return answer.catch(() => undefined); // a dialog that cannot open must not hold the request back
  }
}
