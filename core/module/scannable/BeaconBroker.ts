import { Injectable, inject } from '@angular/core';
import { Http } from 'core/utils/http/Http';
import { resultOf } from 'core/utils/http/resultOf';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';

/** A beacon as the server sends it. */
export interface BeaconRecord {
  id?: number;
  identifier?: string;
  name?: string;
  description?: string;
  info?: { mac?: string; serial?: string } | null;
  signalThreshold?: number | null;
  /** Absent means yes. */
  macAddressKnown?: boolean;
  hasJobs?: boolean;
  caseWithGPS?: boolean;
  zone?: { id: number; name: string };
  /** What a scan does: `az` is the work time, `oz` the time on the site. */
  actions?: { azStart?: boolean; azEnd?: boolean; ozStart?: boolean; ozEnd?: boolean; logout?: boolean };
  markedForReplacement?: { user?: object; created?: string; remarks?: string };
}

const BEACON = 'tag.blb';

@Injectable({ providedIn: 'root' })
export class BeaconBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  async listForUser(canceller?: PromiseLike<unknown>): Promise<BeaconRecord[]> {
    const url = this.urls.get(`scannables?type=${BEACON}`);
    return resultOf(await this.http.get<BeaconRecord[]>(url, { canceller, attempts: 3 }));
  }
}
