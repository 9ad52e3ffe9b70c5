/*
 * Shows the failures of a watcher in a small modal, which `notifyUser` of the watcher opens with
 * the parameters declared here.
 */
import { Component, inject } from '@angular/core';
import { BootstrapPlugin } from 'core/utils/bootstrap/setup/BootstrapPlugin';
import type { BootstrapPluginWatcher } from 'core/utils/bootstrap/setup/BootstrapPluginWatcher';
import { ModalHandle } from 'core/utils/modal/ModalHandle';
import { ModalHeader } from 'core/utils/modal/ModalHeader';

export interface SetupNoticeParams {
  watcher: BootstrapPluginWatcher;
  /**
   * Undefined means that every failed group counts, not just one.
   */
  groupFilter?: string;
}

/** What the phone lacks, and no more. */
@Component({
  selector: 'setup-notice',
  imports: [BootstrapPlugin, ModalHeader],
  template: `
    <modal-header title="INSTALLATION" (close)="modal.close()" />
    <div class="screen">
      <bootstrap-plugin [dependencyWatcher]="modal.p.watcher" [groupFilter]="modal.p.groupFilter" />
    </div>
  `,
})
export class SetupNotice {
  /**
   * The template reads both parameters from `p`, so whoever opens the notice has to pass the
   * watcher.
   */
  readonly modal = inject<ModalHandle<SetupNoticeParams>>(ModalHandle);
}
