import type { Envelope } from 'core/utils/http/Envelope';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import { ResponseMapper } from 'core/utils/sync/ResponseMapper';

interface CreatedRecord {
  id: number;
  tourPointCases?: { id: number; tourPoint?: { id: number }; scannable?: { id: number } }[];
}

/** The server's ids of a walk and of its stops: the requests that were made before they were known wait for them. */
export interface CreatedTourCase {
  id?: number;
  tourPointCases?: { id: number; tourPoint: { id?: number; checkPoint: { id?: number } } }[];
}

/** Keeps of the reply to a tour's start what its later requests need. */
export class CreateTourCaseResponseMapper extends ResponseMapper {
  constructor(parameters?: object, serialized?: boolean) {
    super(SerializerMapping.CreateTourCaseResponseMapper);
    this.construct(parameters, serialized);
  }

  override map({ result }: Envelope): CreatedTourCase {
    const { id, tourPointCases } = result as CreatedRecord;
    return {
      id,
      tourPointCases: tourPointCases?.map((one) => ({
        id: one.id,
        tourPoint: { id: one.tourPoint?.id, checkPoint: { id: one.scannable?.id } },
      })),
    };
  }
}
