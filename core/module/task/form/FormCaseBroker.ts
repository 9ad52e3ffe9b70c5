import { Injectable } from '@angular/core';
import { Broker } from 'core/utils/http/Broker';
import { Priority } from 'core/utils/Priority';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import type { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

interface FormPhoto {
  /** Both are missing as long as the upload waits for them. */
  formCaseId?: number;
  formfieldCaseId?: number;
  /** Of the field: only its newest photo is sent. */
  uniqueMarker: string;
}

@Injectable({ providedIn: 'root' })
export class FormCaseBroker extends Broker {
  /** By the path of the picture on the phone. */
  uploadFormFieldImage(file: string, photo: FormPhoto, ticketLineSpot?: TicketLineSpot): Promise<RequestTicket> {
    const { formCaseId, formfieldCaseId, uniqueMarker } = photo;
    return this.httpPost('formcase/{formCaseId}/formfieldcase/{formfieldCaseId}/image', {
      ids: { formCaseId, formfieldCaseId },
      data: { file },
      offline: true,
      priority: Priority.LOW,
      description: { type: 'FORMFIELD_IMAGE_UPLOAD' },
      fileName: 'image.jpg',
      // An older photo of the field must not come after the newer one.
      matter: formfieldCaseId === undefined ? null : `photo ${formfieldCaseId}`,
      uniqueMarker,
      ticketLineSpot,
    });
  }
}
