/*
 * Loads the memos on login, on entering a site and after events of the server, and raises alerts
 * for what the user was not told of yet. A load ends in the memo store, which announces the kept
 * list by MEMOS_UPDATED; that hook leads back here, where the list is compared with the ids
 * already told. Those ids lie in the session storage, so an event about a comment has to remove
 * its memo from them before the reload. Loads that got no answer are made up for when the server
 * answers again.
 */
import { Injectable, inject } from '@angular/core';
import type { Memo } from 'core/module/memos/Memo';
import { MemoAlert } from 'core/module/memos/MemoAlert';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { MemoSessionStorage } from 'core/module/memos/MemoSessionStorage';
import { MemosModal } from 'core/module/memos/ui/modal/MemosModal';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { HookService } from 'core/utils/HookService';
import { isUnanswered } from 'core/utils/http/isUnanswered';
import { onNextAnswer } from 'core/utils/http/onNextAnswer';
import { service } from 'core/utils/service';
import type { ServerEvent } from 'core/utils/tokens/SERVER_EVENTS';

/**
 * The data of an event whose name starts with MEMO::.
 */
interface MemoEvent {
  /**
   * Id of the memo, also when the event is about a comment on it.
   */
  id: number;
  /** When it is about one. */
  comment?: unknown;
}

/** Brings the memos to the phone without being asked, and tells the user once of each that is new to him. */
@Injectable({ providedIn: 'root' })
export class MemoManager {
  private readonly alert = inject(MemoAlert);
  private readonly hooks = inject(HookService);
  private readonly memos = inject(MemoDAO);
  private readonly session = inject(MemoSessionStorage);
  private readonly zones = inject(ZoneDAO);
  /**
   * Ends the present wait for an answer, so that no more than one is pending.
   */
  private stopWaiting?: () => void;

  init(): void {
    const { API_EVENT, LOGIN_COMPLETE, MEMOS_UPDATED, ZONE_ENTER } = this.hooks.HOOK;
    this.hooks.register(LOGIN_COMPLETE, () => this.load());
    // Without a zone there is nothing to do here: load would take undefined for the list of all.
    this.hooks.register(ZONE_ENTER, (zone?: Zone) => zone && this.load(zone));
    this.hooks.register(API_EVENT, (events: (ServerEvent | null)[]) => this.onApiEvent(events));
    this.hooks.register(MEMOS_UPDATED, () => this.tellNews());
  }

  private load(zone?: Zone): void {
    // Automated, since no user asked for it. Errors end in attempt, so the promise can be let go.
    void this.attempt(this.memos.listZone(zone, { reload: true, isAutomated: true }));
  }

  private onApiEvent(events: (ServerEvent | null)[]): void {
    const ofMemos = events.filter((one) => one?.event?.startsWith('MEMO::'));
    if (!ofMemos.length) return;
    const commented = ofMemos.map((one) => one!.data as MemoEvent | null).filter((data) => data?.comment);
    const isTold = (id: number) => !commented.some((data) => data!.id === id);
    // Makes these comments news again: with 701 and 702 told and an event on 701, 702 remains.
    // This must come before the refetch, whose result is compared with the list.
    if (commented.length) void this.session.setShownComments(this.session.getShownComments().filter(isTold));

    this.refetch();
  }

  private refetch(): void {
    const zone = this.zones.getCurrent();
    // The list of all and that of the present site are loaded separately, and either can fail
    // alone.
    void this.attempt(this.memos.refetch());
    if (zone) void this.attempt(this.memos.refetch(zone));
  }

  /** The server tells of a memo once: without a connection, the lists are loaded when it answers again. */
  private async attempt(load: Promise<unknown>): Promise<void> {
    try {
      await load;
    } catch (error) {
      // Other errors end here without another try.
      if (!isUnanswered(error)) return;
      // Both lists may fail together. The later failure replaces the wait of the earlier, so one
      // answer starts one refetch, which covers both lists.
      this.stopWaiting?.();
      this.stopWaiting = onNextAnswer(() => this.refetch());
    }
  }

  /** Of many news the first one is told; the bar counts them all. */
  private tellNews(): void {
    const all = this.memos.getMemos();
    // The list of a site can arrive before that of all. Loading the latter announces it, which
    // leads back here.
    if (!all) return this.load();
    const [shownMemos, shownComments] = [this.session.getShownMemos(), this.session.getShownComments()];
    const memos = all.memos.filter(({ id, isRelevant }) => isRelevant && !shownMemos.includes(id!));
    const commented = all.memos.filter(({ id, newComments }) => newComments && !shownComments.includes(id!));
    if (!memos.length && !commented.length) return;

    // Records all news, also what is not told below, so that the next announcement stays quiet.
    // With 701 and 702 new, 701 alone is told and both are recorded.
    void this.session.setShownMemos([...shownMemos, ...idsOf(memos)]);
    void this.session.setShownComments([...shownComments, ...idsOf(commented)]);
    // Either may be undefined, though not both.
    const [[memo], [comment]] = [memos, commented];
    // Whoever is led to a memo finds its comments himself.
    const isFirst = !memo || all.memos.indexOf(comment) < all.memos.indexOf(memo);
    // Comments at index 0 and a memo at index 1 are both told. For the same memo, 0 < 0 is false
    // and the memo alone is told. Without commented memos indexOf gives -1, hence the check of
    // comment itself.
    if (comment && isFirst) this.alert.showComments(comment);
    if (memo) this.alert.showMemo(memo);
  }
}

function idsOf(memos: readonly Memo[]): number[] {
  return memos.map(({ id }) => id!);
}

/** Start-up step. */
export function startMemos(): void {
  service(MemosModal).init();
  service(MemoManager).init();
}
