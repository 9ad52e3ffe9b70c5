import { Injectable, inject } from '@angular/core';
import { OfflineModeStorage } from 'core/module/offlineMode/OfflineModeStorage';
import { Log } from 'core/utils/log/Log';
import { QueryFilter } from 'core/utils/storage/database/adapter/QueryFilter';
import { StoredRequest, SyncRequestIndexedUserStorage } from 'core/utils/sync/SyncRequestIndexedUserStorage';
import { UnwrittenRequests } from 'core/utils/sync/UnwrittenRequests';
import { Time } from 'core/utils/time/Time';

/** Whoever has logged in has records of his own. */
const RECORD_OF_USER = /^qlm_user_(\d+)_/;
const PAGE = 50;
const LONGEST_SEARCH_MS = 2000;

/** What anybody has done on this phone and the server does not know yet. For a screen where nobody is logged in. */
@Injectable({ providedIn: 'root' })
export class UnsentWork {
  private readonly log = inject(Log);
  private readonly scans = inject(OfflineModeStorage);
  private readonly time = inject(Time);
  private readonly unwritten = inject(UnwrittenRequests);

  /**
   * Also true when it cannot be found out: a warning too many costs a question, one too few somebody's work. A phone
   * whose databases do not answer needs the reset all the more, and is not held up.
   */
  exists(): Promise<boolean> {
    return Promise.race([this.search(), this.time.delay(LONGEST_SEARCH_MS).then(() => true)]);
  }

  private async search(): Promise<boolean> {
    const users = new Set(Object.keys(localStorage).flatMap((key) => RECORD_OF_USER.exec(key)?.[1] ?? []));
    const found = await Promise.all([
      this.isFound(() => !!this.scans.get()?.length),
      ...[...users].map((id) => this.isFound(() => this.hasRequests(Number(id)))),
    ]);
    return found.includes(true);
  }

  private async isFound(look: () => boolean | Promise<boolean>): Promise<boolean> {
    try {
      return await look();
    } catch (error) {
      void this.log.warn('Unsent work not readable', error);
      return true;
    }
  }

  private async hasRequests(id: number): Promise<boolean> {
    let isFound = [...this.unwritten.of(id).requests.values()].some(({ request }) => isWork(request));
    if (isFound) return true;
    const look = (page: StoredRequest[]) => !(isFound = page.some(isWork));
    await new SyncRequestIndexedUserStorage({ id }).iterate(look, new QueryFilter({ limit: PAGE }));
    return isFound;
  }
}

/** What the app sends by itself has no name. */
function isWork({ options }: StoredRequest): boolean {
  return !!options?.description?.type;
}
