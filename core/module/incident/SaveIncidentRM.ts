/*
 * Reduces the reply to its id and form case; UploadIncidentImageTicketLineSpot takes the id from
 * there.
 */
import type { CreatedForm } from 'core/module/task/form/FormCaseUploadTicketLineSpot';
import type { Envelope } from 'core/utils/http/Envelope';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { ResponseMapper } from 'core/utils/sync/ResponseMapper';

export interface CreatedIncident extends CreatedForm {
  id?: number;
}

/** Keeps of the reply to a new incident what its photos need. */
export class SaveIncidentRM extends ResponseMapper {
  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.SaveIncidentRM);
    this.construct(parameters, serialized);
  }

  override map({ result }: Envelope): CreatedIncident {
    const { id, createId, formCase } = result as CreatedIncident & { createId?: number };
    // The id may come under either name: { createId: 7 } gives id 7. If both are there, id wins.
    return { id: id ?? createId, formCase };
  }
}
