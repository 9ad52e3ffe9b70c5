/*
 * Listens for failed requests between the end of a login and a logout or reset, and opens a popup
 * when a failure is marked as maintenance. The start-up step registers the lasting hooks, which
 * add and remove the listener for API_ERROR.
 */
import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import { MaintenanceNotice } from 'core/utils/http/maintenance/MaintenanceNotice';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';

/** Tells a user who is not at work in a zone that the server is being worked on. */
@Injectable({ providedIn: 'root' })
export class MaintenanceAlert {
  private readonly hooks = inject(HookService);
  private readonly popups = inject(PopupService);
  private readonly states = inject(StateService);
  private deregister?: () => void;

  start(): void {
    // A second login without a logout between would otherwise leave two listeners for one failure.
    this.stop();
    this.deregister = this.hooks.register(this.hooks.HOOK.API_ERROR, (failure?: { maintenance?: boolean }) => {
      // The state is asked at each failure, so entering or leaving a zone counts at once.
      if (failure?.maintenance && !this.states.isChildStateOf(this.states.STATE.ZONE)) this.show();
    });
  }

  stop(): void {
    // Does nothing when a reset comes before the first login.
    this.deregister?.();
  }

  private show(): void {
    void this.popups.create({
      titleI18n: 'MAINTENANCE_WARNING_TITLE',
      component: MaintenanceNotice,
      ignoreNewOnSamePriority: true,
      closeWithBackButton: true,
    });
  }
}

/** Start-up step. */
export function startMaintenanceAlert(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => service(MaintenanceAlert).start());
  // An expired session has no logout.
  for (const end of [hooks.HOOK.LOGOUT, hooks.HOOK.RESET_APP]) {
    hooks.register(end, () => service(MaintenanceAlert).stop());
  }
}
