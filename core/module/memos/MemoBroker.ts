/*
 * Builds the requests for memos: lists and comments are fetched directly, while opening and
 * confirming are reported through posts that are marked for offline use. The lists share one
 * query, and the reports share one post that names memo and version. Reads can be cancelled by the
 * caller; reports give back a ticket instead.
 */
import { Injectable } from '@angular/core';
import type { CommentRecord } from 'core/module/comments/CommentsMapper';
import type { Memo } from 'core/module/memos/Memo';
import type { MemoListRecord } from 'core/module/memos/MemoRecord';
import { PAGE_SIZE } from 'core/module/pagination/Pagination';
import { Broker } from 'core/utils/http/Broker';
import { matter } from 'core/utils/sync/matter';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Canceller = PromiseLike<unknown>;

@Injectable({ providedIn: 'root' })
export class MemoBroker extends Broker {
  /** All that concern the user. */
  list(
    page: number | undefined,
    search: string | undefined,
    isAutomated: boolean,
    canceller?: Canceller,
  ): Promise<MemoListRecord | null> {
    // Without a zone id the query has no zoneId, which makes it the list across zones.
    return this.listZone(undefined, page, search, isAutomated, canceller);
  }

  listZone(
    zoneId: number | undefined,
    page: number | undefined,
    search: string | undefined,
    isAutomated: boolean,
    canceller?: Canceller,
  ): Promise<MemoListRecord | null> {
    // Pages count from 1. Zone 7 with the search "key & lock" and no page gives page=1, the page
    // size, q=key%20%26%20lock and zoneId=7.
    const query = [`page=${page ?? 1}`, `result=${PAGE_SIZE}`];
    if (search) query.push(`q=${encodeURIComponent(search)}`);
    // Compared with undefined, so a zone id of 0 is sent, whereas an empty search text is left out
    // above.
    if (zoneId !== undefined) query.push(`zoneId=${zoneId}`);
    return this.httpGet(`memos?${query.join('&')}`, { isAutomated, canceller });
  }

  getComments(
    memoId: number | undefined,
    isAutomated: boolean,
    canceller?: Canceller,
  ): Promise<CommentRecord[] | null> {
    return this.httpGet('memo/{memoId}/comments', { ids: { memoId }, isAutomated, canceller });
  }

  /** No sign of life: an alarm that lights the phone shows what has opened in the pocket. */
  markAsOpened(memo: Memo): Promise<RequestTicket> {
    return this.report(memo, 'open', 'MEMO_OPENED', true);
  }

  markAsConfirmed(memo: Memo): Promise<RequestTicket> {
    // Leaves isAutomated undefined, since confirming is something the user does himself.
    return this.report(memo, 'confirm', 'MEMO_CONFIRMED');
  }

  private report(
    { id: memoId, versionId }: Memo,
    step: string,
    type: string,
    isAutomated?: boolean,
  ): Promise<RequestTicket> {
    // The step goes into the path at once, the ids in braces are passed separately. The version is
    // part of the path because a changed memo has to be read again. The matter is built from the
    // memo id alone, so opening and confirming the same memo belong to one matter, whatever the
    // version.
    return this.httpPost(`memo/{memoId}/version/{versionId}/${step}`, {
      ids: { memoId, versionId },
      data: {},
      offline: true,
      matter: matter('memo', memoId),
      description: { type },
      isAutomated,
    });
  }
}
