import { Injectable } from '@angular/core';
import { Broker } from 'core/utils/http/Broker';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

/** A job, and where it was marked. */
export interface JobMark {
  jobId?: number;
  name?: string;
  /** The server may not take it earlier, in ms since 1970. */
  allowedStart?: number;
  /** Only the nearest place. */
  place: { zoneId?: number; checkpointId?: number; tourId?: number; tourpointId?: number };
  attachLocation?: boolean;
}

@Injectable({ providedIn: 'root' })
export class JobBroker extends Broker {
  setToDone(mark: JobMark): Promise<RequestTicket> {
    return this.send('jobcase/{jobId}/done', 'SYNC_JOB_DONE', mark, mark.place);
  }

  setToNotDone(mark: JobMark, reason?: string, notes?: string): Promise<RequestTicket> {
    return this.send('jobcase/{jobId}/undone', 'JOB_NOT_DONE', mark, { ...mark.place, reason, notes });
  }

  private send(route: string, type: string, mark: JobMark, data: object): Promise<RequestTicket> {
    const { jobId, name, allowedStart, attachLocation } = mark;
    return this.httpPost(route, {
      ids: { jobId },
      data,
      offline: true,
      matter: null, // each mark stands for itself
      description: { type, details: name },
      attachLocation,
      ...(allowedStart !== undefined && { firstTryTimestamp: allowedStart }),
    });
  }
}
