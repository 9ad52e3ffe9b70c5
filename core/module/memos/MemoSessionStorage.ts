import { Injectable } from '@angular/core';
import type { MemoRepository } from 'core/module/memos/MemoRepository';
import { SessionManager } from 'core/utils/storage/session/SessionManager';

/** The newest memos: all that concern the user, and those of the site that he is at. */
@Injectable({ providedIn: 'root' })
export class MemoSessionStorage extends SessionManager {
  constructor() {
    super('memos');
  }

  getMemos(): MemoRepository | undefined {
    return this.get('client');
  }

  setMemos(memos: MemoRepository): Promise<void> {
    refresh(this.getZoneMemos(), memos);
    return this.set(memos, 'client');
  }

  getZoneMemos(): MemoRepository | undefined {
    return this.get('zone');
  }

  setZoneMemos(memos: MemoRepository): Promise<void> {
    refresh(this.getMemos(), memos);
    return this.set(memos, 'zone');
  }

  unsetZoneMemos(): Promise<void> {
    return this.unset('zone');
  }

  /** Ids of the memos that the user was told of. */
  getShownMemos(): number[] {
    return this.get('shownMemos') ?? [];
  }

  setShownMemos(ids: number[]): Promise<void> {
    return this.set(ids, 'shownMemos');
  }

  /** Ids of the memos of whose new comments he was told. */
  getShownComments(): number[] {
    return this.get('shownComments') ?? [];
  }

  setShownComments(ids: number[]): Promise<void> {
    return this.set(ids, 'shownComments');
  }
}

/** A memo that stands in both lists is the same in both. */
function refresh(other: MemoRepository | undefined, { memos }: MemoRepository): void {
  if (other) other.memos = other.memos.map((memo) => memos.find(({ id }) => id === memo.id) ?? memo);
}
