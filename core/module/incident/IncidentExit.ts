import { Injectable, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import { IncidentSessionStorage } from 'core/module/incident/IncidentSessionStorage';
import { isWritingIncident } from 'core/module/incident/isWritingIncident';
import { Hash } from 'core/utils/Hash';
import { PopupService } from 'core/utils/popup/PopupService';

/** What the user writes. */
const CONTENT = ['amount', 'time', 'date', 'message', 'type.id', 'checkpoint.id', 'attachedPicturePaths'];

/** Lets nobody leave an incident by accident: it is discarded when its screens are left. */
@Injectable({ providedIn: 'root' })
export class IncidentExit {
  private readonly hash = inject(Hash);
  private readonly popups = inject(PopupService);
  private readonly session = inject(IncidentSessionStorage);

  hashOf(incident: Incident): string {
    return this.hash.get(incident, CONTENT);
  }

  /** Asks when something was written. True wherever no incident is open. */
  async mayLeave(): Promise<boolean> {
    const incident = isWritingIncident() ? this.session.get() : undefined;
    if (!incident || this.hashOf(incident) === incident.begunAs) return true;
    const answer = await this.popups.create({
      isConfirm: true,
      titleI18n: 'WARNING',
      templateI18n: 'EVENT_CAPTURE_NOT_COMPLETED',
      okTextI18n: 'YES',
      cancelTextI18n: 'NO',
    });
    return !!answer?.confirmed;
  }
}
