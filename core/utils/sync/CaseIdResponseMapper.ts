import type { Envelope } from 'core/utils/http/Envelope';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { ResponseMapper } from 'core/utils/sync/ResponseMapper';

/** Keeps the id of the object that the request has created. */
export class CaseIdResponseMapper extends ResponseMapper {
  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.CaseIdResponseMapper);
    this.construct(parameters, serialized);
  }

  override map(reply: Envelope): unknown {
    return (reply.result as { createId?: unknown } | null | undefined)?.createId;
  }
}
