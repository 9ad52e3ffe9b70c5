import { FormCaseBroker } from 'core/module/task/form/FormCaseBroker';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';

/** What the reply to the request that creates a form must tell, whether it is that of a job or of an incident. */
export interface CreatedForm {
  formCase?: { id?: number; formFieldCases?: { formfieldId: number; formfieldCaseId: number }[] };
}

interface Photo {
  /** Of the form field. */
  id?: number;
  /** Path of the picture. */
  value: string;
  formfieldCaseId?: number;
}

/** A photo that waits for the server's ids of its form. */
export class FormCaseUploadTicketLineSpot extends TicketLineSpot {
  photo?: Photo;

  constructor(parameters?: Partial<FormCaseUploadTicketLineSpot>, serialized?: boolean) {
    super(SerializerMapping.FormCaseUploadTicketLineSpot);
    this.construct(parameters, serialized);
  }

  onResolve(created?: CreatedForm): Promise<RequestTicket> {
    const { id, value, formfieldCaseId } = this.photo!;
    const entry = created?.formCase?.formFieldCases?.find(({ formfieldId }) => formfieldId === id);
    const photo = {
      formCaseId: created?.formCase?.id,
      formfieldCaseId: formfieldCaseId ?? entry?.formfieldCaseId,
      uniqueMarker: photoMarker(id, this.ticket),
    };
    return service(FormCaseBroker).uploadFormFieldImage(value, photo, this);
  }
}

/** Of the upload for a field of the form that the request behind the ticket creates. */
export function photoMarker(fieldId: number | undefined, ticket: RequestTicket | undefined): string {
  return `photo ${ticket?.$reqId} ${fieldId}`;
}
