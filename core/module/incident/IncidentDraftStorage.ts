import type { Incident } from 'core/module/incident/Incident';
import type { Place } from 'core/module/scannable/checkpoint/CheckPoint';
import type { FormCase } from 'core/module/task/form/FormCase';
import type { Tour } from 'core/module/task/tour/Tour';
import type { Zone } from 'core/module/zone/Zone';
import * as _ from 'core/utils/_';
import { service } from 'core/utils/service';
import { DraftStorage } from 'core/utils/storage/DraftStorage';
import { Serializer } from 'core/utils/storage/Serializer';

/** Kept as it was written. */
const WRITTEN = ['amount', 'message', 'date', 'time', 'attachedPicturePaths', 'formCase', 'requestId'] as const;

type Draft = Pick<Incident, (typeof WRITTEN)[number]> & {
  siteId?: number;
  typeId?: number;
  tourId?: number;
  tourpointId?: number;
  /** With their names: a beacon or tag on the way may have led to another site, which is not loaded later on. */
  checkpoint?: Place;
  zone?: Place;
};

/** What its photos need when the queue has it already. */
export type SavedIncident = Pick<Incident, 'attachedPicturePaths' | 'formCase' | 'requestId'>;

/** The incident that a user was writing when his session ended. It waits for him at its site. */
export class IncidentDraftStorage extends DraftStorage<Draft> {
  /** Nobody else knows what was written, and its author may have a day off. A checkpoint that he passed says nothing. */
  protected override freshMs(draft: Draft): number {
    const { message, attachedPicturePaths, formCase } = draft;
    const isWritten = !!message || attachedPicturePaths.length > 0 || !!formCase;
    return isWritten ? 3 * 24 * 60 * 60 * 1000 : super.freshMs(draft);
  }

  constructor(userId?: number) {
    super('incident', userId);
  }

  /** It may have been in the queue before its photos were. */
  get saved(): SavedIncident | undefined {
    const draft = this.get();
    return draft && { ...draft, formCase: formOf(draft) };
  }

  keep(incident: Incident, siteId: number | undefined, keptAt?: number): void {
    const { type, tour, tourpoint, checkpoint, zone } = incident;
    const ids = { siteId, typeId: type?.id, tourId: tour?.id, tourpointId: tourpoint?.id };
    const place = { checkpoint: nameOf(checkpoint), zone: zone && { ...nameOf(zone), parent: nameOf(zone.parent) } };
    this.store({ ..._.pick(incident, [...WRITTEN]), ...ids, ...place }, keptAt);
  }

  /** All of it is in the queue: offered once more, it would be sent twice. */
  forget({ requestId }: SavedIncident): void {
    if (requestId && this.get()?.requestId === requestId) this.unset();
  }

  /** Time and place are those at which it happened, not those of the new login. */
  take(site: Zone): Partial<Incident> | undefined {
    const draft = this.fetch(({ siteId }) => siteId === site.id);
    if (!draft) return undefined;
    const { typeId, tourId, tourpointId, checkpoint, zone } = draft;
    const tour = site.tours?.tasks.find(({ id }) => id === tourId) as Tour | undefined;
    const tourpoint = tour?.tourpoints.find(({ id }) => id === tourpointId);
    return {
      ..._.pick(draft, [...WRITTEN]),
      isTimeChosen: true,
      type: site.incidentTypes.find(({ id }) => id === typeId),
      formCase: formOf(draft),
      ...(zone && { zone, checkpoint, tour, tourpoint }), // older versions kept no place
    };
  }
}

function formOf({ formCase }: Draft): FormCase | undefined {
  return service(Serializer).deserialize(formCase) as FormCase | undefined;
}

function nameOf(place: Place | undefined): Place | undefined {
  return place && { id: place.id, name: place.name };
}
