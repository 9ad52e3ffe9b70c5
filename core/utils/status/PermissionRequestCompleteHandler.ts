import { Injectable, inject } from '@angular/core';
import { DiagnosticService } from 'core/utils/permissions/DiagnosticService';
import { service } from 'core/utils/service';
import { HardwareWatcher } from 'core/utils/status/HardwareWatcher';

/** A permission that the user has just given shows at once. */
@Injectable({ providedIn: 'root' })
export class PermissionRequestCompleteHandler {
  private readonly diagnostics = inject(DiagnosticService);
  private readonly watcher = inject(HardwareWatcher);

  init(): void {
    this.diagnostics.onLoad().then(
      () => this.diagnostics.registerPermissionRequestCompleteHandler(() => this.watcher.refreshActiveTests()),
      () => undefined, // without the facility the tests find out at their next turn
    );
  }
}

/** Start-up step. */
export function startPermissionRequests(): void {
  service(PermissionRequestCompleteHandler).init();
}
