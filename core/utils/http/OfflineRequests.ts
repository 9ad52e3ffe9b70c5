import { Injectable, inject } from '@angular/core';
import { NoUserSession } from 'core/utils/errors/$error';
import { CurrentLogin } from 'core/utils/http/CurrentLogin';
import type { HTTPReqOptions } from 'core/utils/http/HTTPReqOptions';
import { HTTPMethod, HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { RequestBody } from 'core/utils/http/RequestBody';
import { optionalService } from 'core/utils/service';
import { QueuedFiles } from 'core/utils/sync/QueuedFiles';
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
  private readonly files = inject(QueuedFiles);
  private readonly login = inject(CurrentLogin);

  /** Gives the ticket once the queue has the request; the reply comes with the ticket. */
  async add({ method, url, data, options, login }: OfflineCall): Promise<RequestTicket> {
    options.offline = undefined;
    const request = new HTTPRequest({ method, url, data: data ?? {}, options });
    const spot = options.ticketLineSpot;
    if (spot?.resolved) {
      options.$reqId = spot.$reqId ?? options.$reqId;
      spot.$reqId = undefined; // for one request only
    } else if (spot) {
      spot.$reqId = options.$reqId;
      request.data = undefined; // made when the reply that it waits for is here
    }
    const onSync = new Promise<unknown>((resolve) => (options.onSync = resolve));

    if (login !== this.login.id) throw new NoUserSession();
    const linker = options.attachLocation ? optionalService(LOCATION_LINKER) : undefined;
    linker?.hold(request);
    await this.queue.syncRequest(request);
    if (typeof data?.file === 'string') void this.files.keep(options.$reqId, data.file);
    // Now that it is safe the user may be asked for a permission.
    void linker?.link(request);
    return new RequestTicket({ $reqId: options.$reqId, onSync });
  }
}
