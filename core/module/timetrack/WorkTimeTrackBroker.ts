/*
 * Asks the server for the work time that runs and takes the record out of the response with
 * resultOf. The caller has to expect null as well as a record without a start.
 */
import { Injectable, inject } from '@angular/core';
import { Http } from 'core/utils/http/Http';
import { resultOf } from 'core/utils/http/resultOf';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';

/** The work time that runs; without `since` none does. */
export interface RunningTimeRecord {
  id?: number;
  since?: string;
  breaks?: { start: string; end?: string | null }[] | null;
}

@Injectable({ providedIn: 'root' })
export class WorkTimeTrackBroker {
  private readonly http = inject(Http);
  private readonly urls = inject(UrlBuilder);

  /**
   * The canceller goes to the request as it is, along with the limit of three attempts.
   */
  async get(canceller?: PromiseLike<unknown>): Promise<RunningTimeRecord | null> {
    return resultOf(
      await this.http.get<RunningTimeRecord | null>(this.urls.get('worktimetrack'), { canceller, attempts: 3 }),
    );
  }
}
