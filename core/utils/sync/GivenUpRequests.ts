import { Injectable, inject } from '@angular/core';
import { dateTimeString } from 'core/utils/helpers/dates';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';
import { GivenUpEntry, GivenUpStorage } from 'core/utils/sync/GivenUpStorage';
import { RequestRescueWorker } from 'core/utils/sync/RequestRescueWorker';
import type { StoredRequest } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { Time } from 'core/utils/time/Time';
import { CURRENT_USER, CurrentUser } from 'core/utils/tokens/CURRENT_USER';
import { escapeHtml, translate } from 'core/utils/translation/translate';

/** A popup of higher priority may be open, an alarm above all. */
const ASK_AGAIN_AFTER_MS = 60_000;

/** Gives back to the user, in words, what the server will not take. */
@Injectable({ providedIn: 'root' })
export class GivenUpRequests {
  private readonly rescue = inject(RequestRescueWorker);
  private readonly time = inject(Time);
  private isShowing = false;

  /** The row goes only after this: so the user is told also when the app is killed in between. */
  async report(user: CurrentUser, request: StoredRequest, reason?: string, failure?: unknown): Promise<void> {
    const { url, options } = request;
    // A request that still waited for another has no body yet; what it was to be made of lies in its place in line.
    if (reason)
      await this.rescue.logPayload(reason, { url, data: request.data ?? options?.ticketLineSpot ?? {} }, failure);
    const { type, details } = options?.description ?? {};
    // What has no name was never shown to the user either: signs of life, positions.
    if (!type && !details) return;
    // He may have left the phone meanwhile.
    new GivenUpStorage(user.id).add({ type, details, time: options?.firstTryTimestamp });
    void this.show();
  }

  /** Also shows what an earlier start has left. */
  async show(): Promise<void> {
    const user = service(CURRENT_USER).getCurrent();
    const storage = user && new GivenUpStorage(user.id);
    const entries = storage?.entries();
    if (this.isShowing || !storage || !entries?.length) return;
    this.isShowing = true;
    try {
      const lines = entries.map(asLine).join('<br>');
      const result = await service(PopupService).create({
        isAlert: true,
        titleI18n: 'ENTRIES_NOT_ACCEPTED',
        template: lines,
        stackOnSamePriority: true,
      });
      if (result?.confirmed) storage.set(storage.entries().slice(entries.length));
      else await this.time.delay(ASK_AGAIN_AFTER_MS);
    } finally {
      this.isShowing = false;
    }
    return this.show();
  }
}

function asLine({ type, details, time }: GivenUpEntry): string {
  const parts = [dateTimeString(time), type && translate(type), details];
  return escapeHtml(parts.filter(Boolean).join(' · '));
}
