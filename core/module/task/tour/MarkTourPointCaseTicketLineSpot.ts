import type { CreatedTourCase } from 'core/module/task/tour/CreateTourCaseResponseMapper';
import type { TourPoint } from 'core/module/task/tour/TourPoint';
import { TourPointCaseBroker } from 'core/module/task/tour/TourPointCaseBroker';
import type { Position } from 'core/utils/geolocation/Position';
import type { SentPosition } from 'core/utils/http/location/sentForm';
import { service } from 'core/utils/service';
import { SerializerMapping } from 'core/utils/storage/SerializerMapping';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { TicketLineSpot } from 'core/utils/sync/TicketLineSpot';
import { LOG } from 'core/utils/tokens/LOG';

interface Visit {
  ticket?: RequestTicket;
  tourPoint: TourPoint;
  visitedPosition?: Position;
  replacementImage?: string;
}

/** A visit that waits for the server's ids of its walk. It is stored, so it keeps no more than it sends. */
export class MarkTourPointCaseTicketLineSpot extends TicketLineSpot {
  tourPoint?: { id?: number; name?: string; checkpoint: { id?: number; trackLocation?: boolean } };
  /** The tour points at the same checkpoint, in the order of the tour. */
  neighbours: (number | undefined)[] = [];
  visitedPosition?: Pick<Position, 'latitude' | 'longitude' | 'accuracy'>;
  /** Path of a photo in place of the scan. */
  replacementImage?: string;

  constructor(parameters?: Visit, serialized?: boolean) {
    super(SerializerMapping.MarkTourPointCaseTicketLineSpot);
    this.construct(serialized || !parameters ? parameters : reduced(parameters), serialized);
  }

  onResolve(created?: CreatedTourCase, own?: { position?: SentPosition }): Promise<RequestTicket> {
    const { tourPoint, visitedPosition, replacementImage } = this;
    const tourPointCaseId = created && this.findTourPointCaseId(created);
    const visit = {
      tourCaseId: created?.id,
      tourPointCaseId,
      name: tourPoint?.name,
      // Only while it waits: the position then comes with its own body.
      attachLocation: tourPointCaseId === undefined ? tourPoint?.checkpoint.trackLocation : false,
      ticketLineSpot: this,
    };
    const broker = service(TourPointCaseBroker);
    if (replacementImage) return broker.uploadReplacementImage(replacementImage, { ...visit, position: own?.position });
    const position = own?.position ?? (visitedPosition && { ...visitedPosition, offset: 0 });
    return broker.markCaseAsVisited({ ...visit, position });
  }

  /**
   * By the tour point. When the server has set the tour up anew meanwhile, by the checkpoint: of several points there
   * each takes the one in its place, so that no two visits ever take the same.
   */
  private findTourPointCaseId({ id, tourPointCases = [] }: CreatedTourCase): number | undefined {
    const { id: tourPointId, checkpoint } = this.tourPoint!;
    const isFound = (pointId?: number) => tourPointCases.some(({ tourPoint }) => tourPoint.id === pointId);
    if (isFound(tourPointId)) return tourPointCases.find(({ tourPoint }) => tourPoint.id === tourPointId)!.id;

    const log = service(LOG);
    const details = { tourCaseId: id, tourPointId, checkPointId: checkpoint.id };
    log.warn('Failed to map tourPointId to tourPointCaseId', details);
    const free = tourPointCases.filter(
      ({ tourPoint }) => tourPoint.checkPoint.id === checkpoint.id && !this.neighbours.includes(tourPoint.id),
    );
    const place = this.neighbours.filter((neighbour) => !isFound(neighbour)).indexOf(tourPointId);
    const found = checkpoint.id === undefined ? undefined : free.at(Math.max(place, 0));
    if (found) log.warn('Mapped checkPointId to tourPointCaseId', found.id);
    else log.warn('Failed to map checkPointId to tourPointCaseId', details);
    return found?.id;
  }
}

function reduced({ ticket, tourPoint, visitedPosition, replacementImage }: Visit) {
  const { id, name, checkpoint, tour } = tourPoint;
  const isHere = (other: TourPoint) => other.checkpoint?.id === checkpoint?.id;
  const { latitude, longitude, accuracy } = visitedPosition ?? {};
  return {
    ticket,
    tourPoint: { id, name, checkpoint: { id: checkpoint?.id, trackLocation: checkpoint?.trackLocation } },
    neighbours: tour?.tourpoints.filter(isHere).map((other) => other.id) ?? [],
    ...(visitedPosition && { visitedPosition: { latitude, longitude, accuracy } }),
    ...(typeof replacementImage === 'string' && { replacementImage }),
  };
}
