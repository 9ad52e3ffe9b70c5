import { Injectable, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import { IncidentDAO } from 'core/module/incident/IncidentDAO';
import { IncidentDraftStorage } from 'core/module/incident/IncidentDraftStorage';
import { IncidentSessionStorage } from 'core/module/incident/IncidentSessionStorage';
import { isIncidentForm, isWritingIncident } from 'core/module/incident/isWritingIncident';
import { currentZone } from 'core/module/zone/currentZone';
import { Hash } from 'core/utils/Hash';
import { HookService } from 'core/utils/HookService';
import { StateService } from 'core/utils/navigation/StateService';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';

/** What the user writes. */
const CONTENT = ['amount', 'time', 'date', 'message', 'type.id', 'checkpoint.id', 'attachedPicturePaths'];

/** Lets nobody leave an incident by accident: it is discarded when its screens are left. */
@Injectable({ providedIn: 'root' })
export class IncidentExit {
  private readonly hash = inject(Hash);
  private readonly incidents = inject(IncidentDAO);
  private readonly popups = inject(PopupService);
  private readonly session = inject(IncidentSessionStorage);
  private readonly states = inject(StateService);
  private readonly toasts = inject(ToastService);

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.BEFORE_LOGOUT, () => this.keep());
    hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => void this.leaveSaved());
  }

  hashOf(incident: Incident): string {
    return this.hash.get(incident, CONTENT);
  }

  /** Asks when something was written. True wherever no incident is open. */
  async mayLeave(): Promise<boolean> {
    const incident = this.findOpen();
    if (!incident) return true;
    const question = { titleI18n: 'WARNING', templateI18n: 'EVENT_CAPTURE_NOT_COMPLETED' } as const;
    if (this.isWritten(incident) && !(await this.popups.confirm(question))) return false;
    new IncidentDraftStorage().forget(incident); // kept for a logout that did not come about
    return true;
  }

  /** Whatever differs from what it was begun with. */
  isWritten(incident: Incident): boolean {
    return this.hashOf(incident) !== incident.begunAs;
  }

  /** To be called by each screen of an incident when it is left: only the way between them keeps the incident. */
  forget(): void {
    if (!isWritingIncident()) void this.session.unset();
  }

  /** A killed app, or a draft, comes back to an incident that was in the queue, but not yet off the screen. */
  async leaveSaved(): Promise<void> {
    const incident = this.findOpen();
    if (!incident || !(await this.incidents.finishSaved(incident)) || !isWritingIncident()) return;
    this.toasts.showShortToast('INCIDENT_SAVED');
    await this.states.goBack({ fast: true, steps: isIncidentForm() ? 2 : 1 });
  }

  /** For whoever ends the session, or the stay at the site: they take everything with them that is not in the queue. */
  keep(): void {
    const [incident, site] = [this.findOpen(), currentZone()];
    if (incident && site && this.isWritten(incident)) new IncidentDraftStorage().keep(incident, site.id);
  }

  private findOpen(): Incident | undefined {
    return isWritingIncident() ? this.session.get() : undefined;
  }
}
