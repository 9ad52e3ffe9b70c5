import { Injectable, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import type { FormCase } from 'core/module/task/form/FormCase';
import type { Zone } from 'core/module/zone/Zone';
import { LocalStorageUser } from 'core/utils/storage/LocalStorageUser';
import { Serializer } from 'core/utils/storage/Serializer';

/** A shift. Whatever is older would turn up in the middle of something else. */
const FRESH_MS = 12 * 60 * 60 * 1000;

type Draft = Pick<Incident, 'amount' | 'message' | 'date' | 'time' | 'attachedPicturePaths' | 'formCase'> & {
  keptAt: number;
  siteId?: number;
  typeId?: number;
};

/** The incident that a user was writing when his session expired. It waits for him at its site. */
@Injectable({ providedIn: 'root' })
export class IncidentDraftStorage extends LocalStorageUser<Draft> {
  private readonly serializer = inject(Serializer);

  constructor() {
    super('incident');
  }

  keep({ amount, message, date, time, attachedPicturePaths, formCase, type }: Incident, site: Zone): void {
    const written = { amount, message, date, time, attachedPicturePaths, formCase };
    this.set({ ...written, typeId: type?.id, siteId: site.id, keptAt: Date.now() });
  }

  /** Once. The time is that at which it happened, not that of the new login. */
  take(site: Zone): Partial<Incident> | undefined {
    const draft = this.get();
    if (draft?.siteId !== site.id) return undefined;
    this.unset();
    const { typeId, siteId: _siteId, keptAt, ...written } = draft!;
    if (Date.now() - keptAt > FRESH_MS) return undefined;
    return {
      ...written,
      isTimeChosen: true,
      type: site.incidentTypes.find(({ id }) => id === typeId),
      formCase: this.serializer.deserialize(written.formCase) as FormCase | undefined,
    };
  }
}
