import { Injectable, inject } from '@angular/core';
import type { Incident } from 'core/module/incident/Incident';
import { IncidentBody, IncidentBroker } from 'core/module/incident/IncidentBroker';
import { IncidentDraftStorage, type SavedIncident } from 'core/module/incident/IncidentDraftStorage';
import { IncidentSessionStorage } from 'core/module/incident/IncidentSessionStorage';
import { photoIdOf, UploadIncidentImageTicketLineSpot } from 'core/module/incident/UploadIncidentImageTicketLineSpot';
import { FormCaseDAO } from 'core/module/task/form/FormCaseDAO';
import { UserDAO } from 'core/module/user/UserDAO';
import { currentZone } from 'core/module/zone/currentZone';
import { dayjs } from 'core/utils/helpers/dayjs';
import { Platform } from 'core/utils/platform/Platform';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { SyncService } from 'core/utils/sync/SyncService';

/** Puts an incident into the queue, and behind it its photos. */
@Injectable({ providedIn: 'root' })
export class IncidentProxy {
  private readonly broker = inject(IncidentBroker);
  private readonly formCases = inject(FormCaseDAO);
  private readonly platform = inject(Platform);
  private readonly queue = inject(SyncService);
  private readonly session = inject(IncidentSessionStorage);
  private readonly users = inject(UserDAO);

  /** Resolves when all of it is on the phone to stay. */
  async saveIncident(incident: Incident): Promise<RequestTicket> {
    const { formCase, type, requestId } = incident;
    const hasPhotos = this.photosOf(incident).length > 0;
    const body = { ...bodyOf(incident, hasPhotos), ...(formCase && this.formCases.mapOut(formCase)) };
    const isLocated = currentZone()?.caseLocationTrack.incident;
    return this.finish(incident, await this.broker.saveIncident(body, type?.name, isLocated, requestId));
  }

  /** For one that the app comes back to: it may have died when only a part was in the queue. Gives whether it had. */
  async finishSaved(incident: SavedIncident): Promise<boolean> {
    const { requestId: $reqId } = incident;
    if (!$reqId || !(await this.queue.hasTaken($reqId))) return false;
    await this.finish(incident, new RequestTicket({ $reqId }), true);
    return true;
  }

  private async finish(incident: SavedIncident, ticket: RequestTicket, isRecognised = false): Promise<RequestTicket> {
    const { formCase } = incident;
    const photos = this.photosOf(incident);
    const drafts = new IncidentDraftStorage(this.users.getCurrent()?.id);
    // Nothing is waited for in between: a session that has expired leaves no second moment. They keep their order.
    await Promise.all([
      formCase && this.formCases.uploadImageFieldCases(formCase, ticket),
      ...photos.map(async (picturePath, number) => {
        if (isRecognised && (await this.queue.hasTaken(photoIdOf(ticket, number)))) return;
        const totalPictureAmount = photos.length;
        await new UploadIncidentImageTicketLineSpot({ ticket, picturePath, totalPictureAmount, number }).take();
      }),
    ]);
    // A session that has expired meanwhile has kept it for the next login.
    drafts.forget(incident);
    // An app that dies now must not come back to it. The one that is open may be another.
    if (this.session.get()?.requestId === incident.requestId) await this.session.unset();
    return ticket;
  }

  private photosOf({ attachedPicturePaths }: SavedIncident): string[] {
    return this.platform.isBrowser ? [] : attachedPicturePaths.filter((path) => typeof path === 'string');
  }
}

function bodyOf(incident: Incident, hasMedia: boolean): IncidentBody {
  const { zone, message, amount, type, tour, tourpoint, checkpoint } = incident;
  return {
    zoneId: zone?.id,
    notes: message ?? '',
    amount: amount || 1,
    occurrenceTypeId: type?.id,
    hasMedia,
    date: dateOf(incident),
    tourId: tour?.id,
    tourpointId: tourpoint?.id,
    scannableId: tourpoint ? undefined : checkpoint?.id,
  };
}

/** A form takes its time, so an incident with one is always sent with the moment at which it was begun. */
function dateOf({ date, time, isTimeChosen, formCase }: Incident): string | undefined {
  if (!date || !time || !(isTimeChosen || formCase)) return undefined;
  return dayjs(`${date}T${time}`).toISOString();
}
