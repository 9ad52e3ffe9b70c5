/*
 * Runs the real memo store against a development server in memory and checks what it keeps, merges
 * and asks for. Before each test a guard starts work and the first page is loaded, so a test
 * begins with one request made and the newest memos held. The tests then change the server's data,
 * raise its events or make its requests fail, load again, and compare the held memos with what the
 * server has. Reports and comments wait in the sync queue while sending fails, and go out once
 * syncing starts again.
 */
import { endWork, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { CommentDAO } from 'core/module/comments/CommentDAO';
import type { Memo } from 'core/module/memos/Memo';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { MemoSessionStorage } from 'core/module/memos/MemoSessionStorage';
import { UserDAO } from 'core/module/user/UserDAO';
import { Zone } from 'core/module/zone/Zone';
import { ZoneDAO } from 'core/module/zone/ZoneDAO';
import { PermissionMissing } from 'core/utils/errors/$error';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { SyncService } from 'core/utils/sync/SyncService';
import type { DevServer } from 'server/DevServer';

const [WAREHOUSE, HEAD_OFFICE] = [new Zone({ id: 11 }), new Zone({ id: 21 })];

describe('The memos of a guard', () => {
  let server: DevServer;
  let memos: MemoDAO;

  // Counts loads of lists. Routes of a single memo, such as memo/702, do not start with "memos"
  // and stay out.
  const requests = () => server.requests.filter(({ route }) => route.startsWith('memos')).length;
  // Looks the memo up anew on each call, since a reload puts other objects in the list.
  const find = (id: number): Memo => memos.getMemos()!.memos.find((memo) => memo.id === id)!;
  // Fails POST requests alone: lists can still be loaded while reports and comments wait.
  const holdBack = () => void server.fail({ kind: 'disconnect', method: 'POST' });
  // Lets the waiting changes go out, and returns when the queue is empty.
  const deliver = async () => {
    server.recover();
    service(SyncService).startSyncing(true);
    await vi.waitFor(() => expect(service(SyncService).countWaiting()).toBe(0), PATIENCE);
  };

  beforeEach(async () => {
    server = await startWork();
    memos = service(MemoDAO);
    await memos.list();
  });

  afterEach(() => endWork(server));

  it('are kept, page by page only the newest', async () => {
    // The page was loaded before the test, so this call is answered without a request.
    const [page] = [await memos.list()];
    expect(page).toMatchObject({ amount: 6, memos: { length: 5 } });
    expect(requests()).toBe(1);
    // Six memos at five a page leave one for the second.
    const second = await memos.list({ page: 2 });
    expect(second.memos.map(({ id }) => id)).toEqual([703]);
    // Neither a further page nor a filtered one may replace the newest memos.
    expect(memos.getMemos()).toBe(page);
    expect((await memos.list({ filter: 'Rampe 4 & Tor' })).memos).toEqual([]);

    service(UserDAO).getCurrent()!.permissions!.memos = false;
    await expect(memos.list({ reload: true })).rejects.toBeInstanceOf(PermissionMissing);
    // First load, second page and filter make three. The refused call ends at the permission
    // check, before it reaches the server.
    expect(requests()).toBe(3);
  });

  it('of a site belong to whoever is there, and are the same as in the list of all', async () => {
    // The guard is not there yet: the list is returned to the caller but not kept.
    await memos.listZone(WAREHOUSE);
    expect(memos.getMemos(WAREHOUSE)).toBeUndefined();

    await service(ZoneDAO).setCurrentZone(WAREHOUSE);
    const updates = vi.fn();
    service(HookService).register('MEMOS_UPDATED', updates);
    await memos.listZone(WAREHOUSE);
    await memos.listZone(HEAD_OFFICE);
    // The warehouse list is kept and announced. That of the head office is not, as the guard is
    // elsewhere.
    expect(updates).toHaveBeenCalledTimes(1);
    expect(memos.getMemos(WAREHOUSE)!.memos.map(({ id }) => id)).toEqual([701, 702, 704, 706]);
    // Storing one list puts its memos into the other, so a mark set in one shows in both. The
    // reload below checks the opposite direction.
    expect(memos.getMemos(WAREHOUSE)!.memos[0]).toBe(find(701));
    await memos.list({ reload: true });
    expect(memos.getMemos(WAREHOUSE)!.memos[0]).toBe(find(701));

    await service(ZoneDAO).unsetCurrent();
    // Asks the storage itself, because getMemos would hide the list of a site that the guard has
    // left, even if it were still stored.
    expect(service(MemoSessionStorage).getZoneMemos()).toBeUndefined();
  });

  it('stay opened and confirmed, whatever is loaded before the server knows it', async () => {
    const shown = find(701);
    await memos.list({ reload: true });
    expect(find(701)).not.toBe(shown);
    holdBack();
    // The object is outdated since the reload. The mark has to reach the memo that is held now.
    await memos.markAsOpened(shown);
    await memos.markAsConfirmed(shown);
    expect(find(701)).toMatchObject({ isRelevant: false });
    // The server still sends the memo as unread, and the waiting marks are put back on it.
    await memos.list({ reload: true });
    expect(find(701)).toMatchObject({ isRelevant: false });

    // Marks are kept by id and version, so a new version has to be read and confirmed again.
    server.company.memos[0].version_id = 7012;
    await memos.list({ reload: true });
    expect(find(701)).toMatchObject({ isRelevant: true, needsConfirmation: true });
    server.company.memos[0].version_id = 7011;
    await deliver();
    expect(server.company.memos[0]).toMatchObject({ opened: { 101: {} }, confirmed: { 101: {} } });
  });

  it('show a comment as new until they were opened, and then only the next one', async () => {
    const comment = () => server.raiseEvent('MEMO::COMMENT::NEW');
    const news = async () => {
      await memos.list({ reload: true });
      return find(701).newComments;
    };
    comment();
    expect(await news()).toBe(1);
    holdBack();
    await memos.markAsOpened(find(701));
    // Zero at once on the held memo, and zero after a reload, though the server has not heard of
    // the opening.
    expect([find(701).newComments, await news()]).toEqual([0, 0]);
    comment();
    // The comment already seen must not be counted again with the new one.
    expect(await news()).toBe(1);
    await memos.markAsOpened(find(701));
    expect(await news()).toBe(0);
    await deliver();
    expect(await news()).toBe(0);
    comment();
    // After delivery nothing kept on the phone may hide a later comment.
    expect(await news()).toBe(1);
  });

  it('are fetched once more when the server tells of one while they are on their way', async () => {
    // Holds the first answer back for 300 ms, so that the event falls into a running load.
    const end = server.fail({ kind: 'delay', ms: 300, route: 'memos', times: 1 });
    const before = requests();
    const load = memos.list({ reload: true });
    // The event must come after the request has reached the server, or the first answer could
    // contain the memo already.
    await vi.waitFor(() => expect(requests()).toBe(before + 1), PATIENCE);
    server.raiseEvent('MEMO::NEW');
    await Promise.all([memos.refetch(), memos.refetch(), load]);
    end();
    // Both refetches wait for the running load and then share one more.
    expect(requests()).toBe(before + 2);
    expect(memos.getMemos()!.memos[0].title).toBe('Nachricht aus der Zentrale');
  });

  it('keep comments that wait for the connection, and answers to them', async () => {
    const memo = find(702);
    await memos.getComments(memo);
    holdBack();
    // Index -1 finds nothing in an array, so the default writes a comment of its own and not an
    // answer.
    const write = (text: string, answers = -1) =>
      service(CommentDAO).comment(text, memos.threadOf(find(702)), find(702).comments![answers]);
    await write('Zwei Säcke sind da.');
    // Index 1 is the comment just written, which is itself still waiting.
    await write('Danke!', 1);
    await memos.list({ reload: true });
    await memos.getComments(memo);
    expect(find(702).commentCount).toBe(4);

    await deliver();
    // The answer hangs below its comment, although that was unsent when it was answered.
    const [, { message, replies }] = server.company.memos[1].comments;
    expect([message, replies[0].message]).toEqual(['Zwei Säcke sind da.', 'Danke!']);
  });
});
