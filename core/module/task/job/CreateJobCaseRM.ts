import type { CreatedForm } from 'core/module/task/form/FormCaseUploadTicketLineSpot';
import type { Envelope } from 'core/utils/http/Envelope';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { ResponseMapper } from 'core/utils/sync/ResponseMapper';

/** The server's ids of a job case and of its form: the requests that were made before they were known wait for them. */
export interface CreatedJobCase extends CreatedForm {
  id?: number;
}

/** Keeps of the reply to a new job case what its later requests need. */
export class CreateJobCaseRM extends ResponseMapper {
  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.CreateJobCaseRM);
    this.construct(parameters, serialized);
  }

  override map({ result }: Envelope): CreatedJobCase {
    const { id, formCase } = result as CreatedJobCase;
    return { id, formCase };
  }
}
