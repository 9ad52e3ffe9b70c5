import { Injectable, inject } from '@angular/core';
import { CommentDAO, type CommentThread } from 'core/module/comments/CommentDAO';
import { FileDAO } from 'core/module/file/FileDAO';
import { mapMemos } from 'core/module/memos/mapMemos';
import type { Memo } from 'core/module/memos/Memo';
import { MemoBroker } from 'core/module/memos/MemoBroker';
import type { MemoListRecord } from 'core/module/memos/MemoRecord';
import type { MemoRepository } from 'core/module/memos/MemoRepository';
import { MemoSessionStorage } from 'core/module/memos/MemoSessionStorage';
import { UserDAO } from 'core/module/user/UserDAO';
import type { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { PermissionMissing } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { Log } from 'core/utils/log/Log';
import type { RequestTicket } from 'core/utils/sync/RequestTicket';

type Site = Pick<Zone, 'id'>;

interface ListOptions {
  /** Asks the server, also when the newest memos are known. */
  reload?: boolean;
  page?: number;
  /** Only memos with this text. */
  filter?: string;
  /** The phone asks by itself: no sign that anybody is at work. */
  isAutomated?: boolean;
}

/**
 * The memos of the office. The newest ones are kept for the time without a connection, and what the user has opened or
 * confirmed stays so, whatever is loaded before the server knows of it.
 */
@Injectable({ providedIn: 'root' })
export class MemoDAO extends DAO {
  private readonly broker = inject(MemoBroker);
  private readonly comments = inject(CommentDAO);
  private readonly files = inject(FileDAO);
  private readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly session = inject(MemoSessionStorage);
  private readonly unsent = inject(UnsentChanges);
  private readonly users = inject(UserDAO);
  private readonly zones = inject(ZoneDAO);

  constructor() {
    super();
    this.hooks.register(this.hooks.HOOK.ZONE_EXIT, () => this.save(this.session.unsetZoneMemos()));
  }

  /** The newest ones, of a site only while the user is there. Nothing before the first load. */
  getMemos(site?: Site): MemoRepository | undefined {
    if (!site) return this.session.getMemos();
    return this.isHere(site) ? this.session.getZoneMemos() : undefined;
  }

  /** All that concern the user. */
  list(options?: ListOptions): Promise<MemoRepository> {
    return this.listZone(undefined, options);
  }

  async listZone(site: Site | undefined, options: ListOptions = {}): Promise<MemoRepository> {
    const { reload, page, filter } = options;
    if (!this.users.getCurrent()?.permissions?.memos) throw new PermissionMissing();
    const areNewest = !page && !filter;
    const known = this.getMemos(site);
    if (known && areNewest && !reload) return known;

    let loaded!: MemoRepository;
    const load = async () => {
      loaded = mapMemos(await this.request(site, options));
      for (const memo of loaded.memos) this.complete(memo);
    };
    const name = ['memos', site?.id, page, filter].join(' ');
    await this.loadLatest(name, load, () => areNewest && this.keep(loaded, site));
    return (areNewest && this.getMemos(site)) || loaded;
  }

  /** After an event of the server. What is on its way may not know of it yet. */
  async refetch(site?: Site): Promise<void> {
    await this.getRunning(site ? 'listZone' : 'list')?.catch(() => undefined);
    await this.listZone(site, { reload: true, isAutomated: true });
  }

  /** The memo as it is held now: each load puts new ones in the place of the old. Another version is another memo. */
  current(memo: Memo): Memo {
    return this.held().find(({ id, versionId }) => id === memo.id && versionId === memo.versionId) ?? memo;
  }

  /** Without a canceller: `cancel('getComments')` ends it. */
  async getComments(memo: Memo, isAutomated = false): Promise<void> {
    const load = () => this.makeCancellable(this.broker, 'getComments', null, memo.id, isAutomated);
    await this.loadLatest(`comments of memo ${memo.id}`, load, (records) => {
      if (!Array.isArray(records)) return;
      const held = this.current(memo);
      held.comments = this.comments.map(records, this.threadOf(held));
      this.save(this.session.updateModel(held));
    });
  }

  /** For `CommentDAO`, which writes the comments. */
  threadOf(memo: Memo): CommentThread {
    return { route: `memo/${memo.id}`, owner: memo, session: this.session };
  }

  /** `cancelFiles` ends it. */
  async getFiles(memo: Memo): Promise<void> {
    const files = await this.files.listForMemo(memo);
    const held = this.current(memo);
    held.files = files;
    this.save(this.session.updateModel(held));
  }

  cancelFiles(): void {
    this.files.cancel('listForMemo');
  }

  markAsOpened(memo: Memo): Promise<void> {
    const held = this.current(memo);
    held.markAsOpened();
    const { opened, seenComments } = held.activity;
    return this.report(held, { opened, seenComments }, this.broker.markAsOpened(held));
  }

  markAsConfirmed(memo: Memo): Promise<void> {
    const held = this.current(memo);
    held.markAsConfirmed();
    const { confirmed } = held.activity;
    return this.report(held, { confirmed }, this.broker.markAsConfirmed(held));
  }

  private async report(memo: Memo, done: Partial<Memo['activity']>, request: Promise<RequestTicket>): Promise<void> {
    const report = this.unsent.keep(activityOf(memo), done, request);
    this.save(this.session.updateModel(memo));
    this.hooks.execute(this.hooks.HOOK.MEMOS_UPDATED);
    await report;
  }

  private request(site: Site | undefined, options: ListOptions): Promise<MemoListRecord | null> {
    const { page, filter, isAutomated = false } = options;
    return site
      ? this.makeCancellable(this.broker, 'listZone', null, site.id, page, filter, isAutomated)
      : this.makeCancellable(this.broker, 'list', null, page, filter, isAutomated);
  }

  /** What was opened upstairs can be read in the cellar. */
  private complete(memo: Memo): void {
    this.unsent.putBack(activityOf(memo), memo.activity);
    const before = this.held().find(({ id }) => id === memo.id);
    memo.comments = before?.comments;
    if (before?.versionId === memo.versionId) memo.files ??= before?.files;
  }

  private keep(memos: MemoRepository, site: Site | undefined): void {
    if (!site) this.save(this.session.setMemos(memos));
    else if (this.isHere(site)) this.save(this.session.setZoneMemos(memos));
    else return;
    this.hooks.execute(this.hooks.HOOK.MEMOS_UPDATED);
  }

  private held(): Memo[] {
    return [this.session.getMemos(), this.session.getZoneMemos()].flatMap((list) => list?.memos ?? []);
  }

  private isHere({ id }: Site): boolean {
    return this.zones.getCurrent()?.id === id;
  }

  /** The memo may be on another page than the first, which is not stored. */
  private save(write: Promise<void>): void {
    write.catch((error: unknown) => void this.log.debug('Memos not stored', error));
  }
}

function activityOf({ id, versionId }: Memo): string {
  return `memo ${id} version ${versionId}`;
}
