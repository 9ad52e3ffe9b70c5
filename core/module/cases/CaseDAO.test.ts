import type { Case } from 'core/module/cases/Case';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { endWork, GUARD, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { CasesPreloader } from 'core/module/cases/ui/CasesPreloader';
import { Comment } from 'core/module/comments/Comment';
import { CommentBroker } from 'core/module/comments/CommentBroker';
import { CommentDAO } from 'core/module/comments/CommentDAO';
import { service } from 'core/utils/service';
import { SessionSerializer } from 'core/utils/storage/session/SessionSerializer';
import { RequestTicket } from 'core/utils/sync/RequestTicket';
import { SyncService } from 'core/utils/sync/SyncService';
import type { DevServer } from 'server/DevServer';

describe('The cases of a guard', () => {
  let server: DevServer;
  let cases: CaseDAO;

  /** The phone can read, but what it sends does not arrive. */
  const holdBack = () => {
    for (const method of ['POST', 'PUT', 'DELETE'] as const) server.fail({ kind: 'disconnect', method });
  };
  const deliver = async () => {
    server.recover();
    service(SyncService).startSyncing(true);
    await vi.waitFor(() => expect(service(SyncService).oProgress.all.total).toBe(0), PATIENCE);
    await vi.waitFor(() => expect(service(SyncService).countWaiting()).toBe(0), PATIENCE);
  };
  const texts = (list?: { message?: string; replies?: { message?: string }[] }[]): unknown =>
    list?.map(({ message, replies }) => (replies?.length ? [message, texts(replies)] : message));

  beforeEach(async () => {
    server = await startWork();
    cases = service(CaseDAO);
    await cases.fetchCases();
  });

  afterEach(() => endWork(server));

  it('keep what he has done, whatever is fetched, until the server has it', async () => {
    const list = cases.getCases()!;
    const [fence] = list;
    const [job] = fence.jobs!;
    await cases.fetchPart(fence, 'comments');
    holdBack();

    const comments = service(CommentDAO);
    const write = (message: string, parent = -1) =>
      comments.comment(message, cases.threadOf(cases.getCases()![0]), cases.getCases()![0].comments![parent]);
    await write('Gesichert.');
    await write('Doppelt.');
    await write('Um 22 Uhr.', 1);
    const [, secured, twice] = fence.comments!;
    await comments.commentEdit('Gesichert mit Bauzaun.', cases.threadOf(fence), secured);
    await comments.commentEdit('Um 22:10 Uhr.', cases.threadOf(fence), secured.replies![0]);
    await comments.commentDelete(cases.threadOf(fence), twice);
    await cases.changeJob(job, 'start');
    await cases.changeJob(job, 'done');
    expect(fence.finishedJobs).toBe(2);

    const expected = ['Der Zaunbauer kommt am Freitag.', ['Gesichert mit Bauzaun.', ['Um 22:10 Uhr.']]];
    await cases.fetchCases();
    await cases.fetchPart(fence, 'comments');
    const [fresh] = cases.getCases()!;
    expect(cases.getCases()).toBe(list);
    expect(fresh).not.toBe(fence);
    expect(cases.current(job)).toMatchObject({ status: 'finished', case: { finishedJobs: 2 } });
    expect(texts(fresh.comments)).toEqual(expected);
    expect(fresh.comments![1]).toBe(secured); // somebody may be answering it

    await deliver();
    await vi.waitFor(() => expect(texts(server.company.cases[0].comments)).toEqual(expected), PATIENCE);
    expect(server.company.cases[0].jobs[0]).toMatchObject({ status: 'FINISHED', editorId: GUARD });
    await cases.fetchPart(fresh, 'comments');
    expect(texts(fresh.comments)).toEqual(expected);
    expect(secured.id).toBe(server.company.cases[0].comments[1].id);
  });

  it('keep a comment of an earlier start when its id arrives: somebody may be answering it', async () => {
    const [fence] = cases.getCases()!;
    const $reqId = 'of an earlier start';
    const written = new Comment({ message: 'Gesichert.', requestTicket: new RequestTicket({ $reqId }) });
    fence.comments = [written];
    await service(CommentBroker).createComment('case/801', 'Gesichert.', undefined, { $reqId });
    await deliver();
    await cases.fetchPart(fence, 'comments');
    expect(fence.comments).toHaveLength(2);
    expect(fence.comments[1]).toBe(written);
    expect(written.id).toBe(server.company.cases[0].comments[1].id);
  });

  it('are stored with their comments, and without the work times of whoever wrote them', async () => {
    const [fence] = cases.getCases()!;
    holdBack();
    await service(CommentDAO).comment('Gesichert.', cases.threadOf(fence));
    await vi.waitFor(async () => {
      const stored = (await service(SessionSerializer).load())['cases'] as Case[];
      expect(texts(stored[0].comments)).toEqual(['Gesichert.']);
      expect(Object.keys(stored[0].comments![0].author!)).not.toContain('timeTrack');
    }, PATIENCE);
  });

  it('can be read without a connection when they were read before, and are read again with one', async () => {
    const [fence] = cases.getCases()!;
    await cases.fetchPart(fence, 'files');
    expect(cases.isWanted(fence, 'files')).toBe(false);
    await cases.fetchCases();
    const [fresh] = cases.getCases()!;
    expect(fresh.files).toMatchObject([{ name: 'Lageplan Zaun', file_name: 'lageplan_zaun.txt', type: 'doc-text' }]);
    expect(cases.isWanted(fresh, 'files')).toBe(true);
    window.dispatchEvent(new Event('offline'));
    expect(cases.isWanted(fresh, 'files')).toBe(false);
    expect(cases.isWanted(fresh, 'changes')).toBe(true);
  });

  it('are fetched when their screen opens, but not every minute, and a failure keeps nobody from seeing them', async () => {
    const open = () => service(CasesPreloader).fetch({}, { direction: 'forward' });
    const fetches = () => server.requests.filter(({ route }) => route === 'cases').length;
    await open();
    expect(fetches()).toBe(1);
    cases.getCases()!.created = Date.now() - 5 * 60_000;
    server.fail({ kind: 'internalError' });
    await open();
    expect(fetches()).toBe(2);
    expect(cases.getCases()).toHaveLength(2);
  });

  it('belong to a site by their customer or by the site itself', () => {
    const ids = (id: number, customerId: number) =>
      cases.getZoneCases({ id, parent: { id: customerId } })?.map((one) => one.id);
    const [{ assignment }] = cases.getCases()!;
    const [customer, zone] = assignment!;
    expect(ids(0, customer.id)).toContain(801);
    expect(ids(zone.id, 0)).toEqual([801]);
    assignment!.splice(0, 2, { type: 'branch', id: zone.id, name: '' });
    expect(ids(zone.id, customer.id)).not.toContain(801);
  });
});
