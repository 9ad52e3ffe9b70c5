import { inject } from '@angular/core';
import type { Change } from 'core/module/changes/Change';
import { HistoryMapper } from 'core/module/changes/HistoryMapper';
import type { Comment } from 'core/module/comments/Comment';
import { CommentDAO, type CommentThread } from 'core/module/comments/CommentDAO';
import { File } from 'core/module/file/File';
import { FileDAO } from 'core/module/file/FileDAO';
import { PartBroker, type PartRecords } from 'core/module/parts/PartBroker';
import type { Image } from 'core/utils/camera/Image';
import { MalformedException } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { DAO } from 'core/utils/http/DAO';
import type { RequestDescription } from 'core/utils/http/HTTPReqOptions';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { UnsentChanges } from 'core/utils/http/UnsentChanges';
import { Log } from 'core/utils/log/Log';
import type { Model } from 'core/utils/model/Model';
import { NetworkService } from 'core/utils/network/NetworkService';
import type { SessionManager } from 'core/utils/storage/session/SessionManager';
import { Time } from 'core/utils/time/Time';
import { translate } from 'core/utils/translation/translate';

/** A record with what belongs to it. */
export type PartOwner = Model & { comments?: Comment[]; files?: File[]; changes?: Change[] };

export type PartName = keyof PartRecords;

/**
 * Base for the records that people comment on and add files to: cases, their jobs, absences. What belongs to them is
 * loaded when somebody wants to see it, and stays when the records themselves are loaded anew.
 */
export abstract class PartsDAO<T extends PartOwner, Part extends string = PartName> extends DAO {
  protected readonly unsent = inject(UnsentChanges);
  private readonly commentDAO = inject(CommentDAO);
  private readonly fileDAO = inject(FileDAO);
  private readonly histories = inject(HistoryMapper);
  protected readonly hooks = inject(HookService);
  private readonly log = inject(Log);
  private readonly network = inject(NetworkService);
  private readonly partBroker = inject(PartBroker);
  private readonly time = inject(Time);
  /** Lists that were loaded before their owners were loaded anew. */
  private readonly outdated = new WeakSet<object>();

  /** Holds the owners. */
  protected abstract readonly session: Pick<SessionManager, 'updateModel'>;
  protected abstract readonly parts: readonly Part[];

  constructor() {
    super();
    const { OFFLINE_REQUEST_SYNCED } = this.hooks.HOOK;
    this.hooks.register(OFFLINE_REQUEST_SYNCED, (_reply, { url }: HTTPRequest) => this.onSent(url));
  }

  /** The record as it is held now: a fetch puts new ones in the place of the old. */
  abstract current<O extends T>(owner: O): O;
  protected abstract owners(): T[];
  /** Where the server keeps it, "case/7". */
  protected abstract routeOf(owner: T): string;
  /** For the list of what waits to be sent. */
  protected abstract describeUpload(owner: T): RequestDescription;

  /** By its route. */
  findAt(route: unknown): T | undefined {
    return this.owners().find((owner) => this.routeOf(owner) === route);
  }

  /** Whether a part is to be loaded when somebody opens it. Without a connection what was loaded before has to do. */
  isWanted(owner: T, part: Part): boolean {
    const list = listOf(owner, part);
    if (!list) return true;
    const isOld = this.outdated.has(list) || (part === 'files' && owner.files!.some((file) => file.isUploading));
    return isOld && this.network.online;
  }

  async fetchPart(owner: T, part: Part, isAutomated = false): Promise<void> {
    const route = this.routeOf(owner);
    const before = listOf(owner, part);
    // Whoever opens it tries again, should this fail.
    if (isAutomated && before) this.outdated.add(before);
    const load = () => this.makeCancellable(this.partBroker, 'getPart', null, route, part, isAutomated);
    await this.loadLatest(`${part} of ${route}`, load, (records) => {
      const current = this.current(owner);
      Object.assign(current, { [part]: this.mapPart(current, part, records) });
      this.save(current);
    });
  }

  cancelPart(owner: T, part: Part): void {
    this.cancel('getPart', this.routeOf(owner), part);
  }

  /** For the comments, which `CommentDAO` writes. */
  threadOf(owner: T): CommentThread {
    return { route: this.routeOf(owner), owner, session: this.session };
  }

  async uploadImage(owner: T, image?: Image): Promise<void> {
    if (!image?.path) throw new MalformedException();
    const route = this.routeOf(owner);
    const entry = new File({ name: translate('UPLOADING'), type: 'image' });
    owner.files = [entry, ...(owner.files ?? [])];
    this.save(owner);
    const request = this.partBroker.uploadImage(route, image.path, this.describeUpload(owner));
    await this.unsent.keep(filesOf(route), entry, request);
  }

  /** What the list becomes that the server has sent. */
  protected mapPart(owner: T, part: Part, records: unknown): object[] {
    if (part === 'comments') return this.commentDAO.map(records as PartRecords['comments'], this.threadOf(owner));
    if (part === 'changes') return this.histories.map(records as PartRecords['changes']);
    const files = this.fileDAO.mapAttachments(records as PartRecords['files']);
    return this.unsent.putBack(filesOf(this.routeOf(owner)), files);
  }

  /** What was opened upstairs can be read in the cellar. */
  protected keepParts(fresh: T, before: T | undefined): void {
    for (const part of this.parts) {
      const list = before && listOf(before, part);
      if (!list) continue;
      Object.assign(fresh, { [part]: list });
      this.outdated.add(list);
    }
  }

  /** As a whole, or comments that are not sent yet would be missing after a kill. It may have left the session. */
  protected save(owner: T): void {
    this.session.updateModel(owner).catch((error: unknown) => void this.log.debug('Not stored', error));
  }

  /** A photo has arrived, maybe one that was taken before a restart: its list gets the real one. */
  private async onSent(url = ''): Promise<void> {
    if (!url.endsWith('/files')) return;
    const owner = this.owners().find((one) => url.endsWith(`/${this.routeOf(one)}/files`));
    if (!owner?.files?.some((file) => file.isUploading)) return;
    // What is being loaded may not have it yet.
    await this.getRunning('getPart')?.catch(() => undefined);
    await this.time.delay();
    await this.fetchPart(owner, 'files' as Part, true).catch(() => undefined); // or when somebody opens them
  }
}

function listOf(owner: PartOwner, part: string): object[] | undefined {
  return (owner as unknown as Record<string, object[] | undefined>)[part];
}

function filesOf(route: string): string {
  return `files of ${route}`;
}
