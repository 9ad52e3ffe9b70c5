import { Injectable, inject } from '@angular/core';
import { MarkTourPointCaseTicketLineSpot } from 'core/module/task/tour/MarkTourPointCaseTicketLineSpot';
import type { TourCase } from 'core/module/task/tour/TourCase';
import type { TourPointCase } from 'core/module/task/tour/TourPointCase';
import { TourPointCaseBroker } from 'core/module/task/tour/TourPointCaseBroker';
import { UnsentWalks } from 'core/module/task/tour/UnsentWalks';
import { sentForm } from 'core/utils/http/location/sentForm';
import { service } from 'core/utils/service';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';
import { CURRENT_ZONE } from 'core/utils/tokens/CURRENT_ZONE';

/** Tells the server of visits, and keeps them on the phone. */
@Injectable({ providedIn: 'root' })
export class TourPointCaseProxy {
  private readonly broker = inject(TourPointCaseBroker);
  private readonly unsent = inject(UnsentWalks);

  /** The request comes first: a phone that dies in between must not know of a visit that nobody else will hear of. */
  async markCaseAsVisited(tourCase: TourCase, tourPointCase: TourPointCase): Promise<RequestTicket> {
    const visit = { tourPointId: tourPointCase.tourPoint?.id, created: tourPointCase.editTimestamp };
    const ticket = await this.unsent.keep(tourCase, { visit }, this.send(tourCase, tourPointCase));
    // The guard is told of it next, and must find it after a restart.
    const zone = service(CURRENT_ZONE);
    await Promise.all([zone.update(tourCase), zone.update(tourPointCase)]);
    return ticket;
  }

  private send(tourCase: TourCase, tourPointCase: TourPointCase): Promise<RequestTicket> {
    const { id: tourCaseId, requestTicket: ticket } = tourCase;
    const { id: tourPointCaseId, tourPoint, visitedPosition, scanReplacementImage } = tourPointCase;
    if (ticket || tourPointCaseId === undefined) {
      const replacementImage = scanReplacementImage;
      const spot = { ticket, tourPoint: tourPoint!, visitedPosition, replacementImage };
      return new MarkTourPointCaseTicketLineSpot(spot).onResolve();
    }
    const attachLocation = tourPoint?.checkpoint?.trackLocation;
    const visit = { tourCaseId, tourPointCaseId, name: tourPoint?.name, attachLocation };
    if (scanReplacementImage) return this.broker.uploadReplacementImage(scanReplacementImage, visit);
    return this.broker.markCaseAsVisited({ ...visit, position: visitedPosition && sentForm(visitedPosition) });
  }
}
