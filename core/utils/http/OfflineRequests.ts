import { Injectable, inject } from '@angular/core';
import { NoUserSession } from 'core/utils/errors/$error';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPMethod, HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { RequestBody } from 'core/utils/http/RequestBody';
import { optionalService } from 'core/utils/service';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { SyncService } from 'core/utils/sync/SyncService';
import { LOCATION_LINKER } from 'core/utils/tokens/LOCATION_LINKER';

interface OfflineCall {
  method: HTTPMethod;
  url: string;
  data?: RequestBody;
  options: HTTPReqOptions;
  login: number;
}

/** Puts requests into the offline queue. */
@Injectable({ providedIn: 'root' })
export class OfflineRequests {
  private readonly queue = inject(SyncService);
  private readonly login = inject(CurrentLogin);

  /** Gives the ticket once the queue has the request; the reply comes with the ticket. */
  async add({ method, url, data, options, login }: OfflineCall): Promise<RequestTicket> {
    options.offline = undefined;
    const request = new HTTPRequest({ method, url, data: data ?? {}, options });
    // The body of a request that waits for another one is made when that one's reply is here.
    if (options.ticketLineSpot && !options.ticketLineSpot.resolved) request.data = undefined;
    const onSync = new Promise<unknown>((resolve) => (options.onSync = resolve));

    if (login !== this.login.id) throw new NoUserSession();
    const linker = options.attachLocation ? optionalService(LOCATION_LINKER) : undefined;
    linker?.hold(request);
    await this.queue.syncRequest(request);
    // Now that it is safe the user may be asked for a permission.
    void linker?.link(request);
    return new RequestTicket({ $reqId: options.$reqId, onSync });
  }
}
