import type { Incident } from 'core/module/incident/Incident';
import type { FormCase } from 'core/module/task/form/FormCase';
import type { Zone } from 'core/module/zone/Zone';
import { service } from 'core/utils/service';
import { DraftStorage } from 'core/utils/storage/DraftStorage';
import { Serializer } from 'core/utils/storage/Serializer';

type Draft = Pick<
  Incident,
  'amount' | 'message' | 'date' | 'time' | 'attachedPicturePaths' | 'formCase' | 'requestId'
> & {
  siteId?: number;
  typeId?: number;
};

/** The incident that a user was writing when his session ended. It waits for him at its site. */
export class IncidentDraftStorage extends DraftStorage<Draft> {
  constructor(userId?: number) {
    super('incident', userId);
  }

  keep(incident: Incident, siteId: number | undefined, keptAt?: number): void {
    const { amount, message, date, time, attachedPicturePaths, formCase, requestId, type } = incident;
    const written = { amount, message, date, time, attachedPicturePaths, formCase, requestId };
    this.store({ ...written, typeId: type?.id, siteId }, keptAt);
  }

  /** All of it is in the queue: offered once more, it would be sent twice. */
  forget({ requestId }: Incident): void {
    this.fetch((draft) => !!requestId && draft.requestId === requestId);
  }

  /** The time is that at which it happened, not that of the new login. */
  take(site: Zone): Partial<Incident> | undefined {
    const draft = this.fetch(({ siteId }) => siteId === site.id);
    if (!draft) return undefined;
    const { amount, message, date, time, attachedPicturePaths, formCase, requestId, typeId } = draft;
    return {
      ...{ amount, message, date, time, attachedPicturePaths },
      ...(requestId && { requestId }), // it may have been in the queue already
      isTimeChosen: true,
      type: site.incidentTypes.find(({ id }) => id === typeId),
      formCase: service(Serializer).deserialize(formCase) as FormCase | undefined,
    };
  }
}
