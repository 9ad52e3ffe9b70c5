/*
 * Plays server events against the running case module and checks what the guard then sees: the
 * list in CaseDAO, the bar entry, the notifications and the marks in CaseNews. Each test starts
 * with a demo server, a fetched list and a completed login, because the event manager listens from
 * LOGIN_COMPLETE on. `office` lets the server change its own data and passes on the event, while
 * `happen` hands over made-up events that leave the server as it was. Expectations without a wait
 * rest on the part of a handler that runs before its first await.
 */
import { CaseDAO } from 'core/module/cases/CaseDAO';
import { startCaseEvents } from 'core/module/cases/CaseEventManager';
import { CaseNews } from 'core/module/cases/CaseNews';
import { endWork, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { startCasesModal } from 'core/module/cases/ui/modal/CasesModal';
import { HeaderService } from 'core/module/header/HeaderService';
import { HookService } from 'core/utils/HookService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import { SyncService } from 'core/utils/sync/SyncService';
import { Time } from 'core/utils/time/Time';
import type { DevServer } from 'server/DevServer';

describe('What the office and others do with the cases of a guard', () => {
  let server: DevServer;
  let cases: CaseDAO;

  // All events go out as one batch, so they share one check of the time lock. Sent one by one, the
  // second would already count as too soon.
  const happen = (...events: { event: string; data: unknown }[]) => service(HookService).execute('API_EVENT', events);
  /** For real, in the demo company. */
  const office = (event: string) => happen(server.raiseEvent(event));
  const entry = () => service(HeaderService).entries[0];
  const fence = () => cases.getCases()![0];
  // Counts requests that reached the server, those that it then breaks off included.
  const fetches = () => server.requests.filter(({ route }) => route === 'cases').length;
  const bubble = (text?: string) => vi.waitFor(() => expect(entry().advertisement).toBe(text), PATIENCE);

  beforeEach(async () => {
    server = await startWork();
    cases = service(CaseDAO);
    await cases.fetchCases();
    startCaseEvents();
    startCasesModal();
    // Has to follow startCaseEvents(), which registers for this hook; the other way round no
    // API_EVENT would be heard.
    service(HookService).execute('LOGIN_COMPLETE');
  });

  afterEach(() => endWork(server));

  it('shows at once, in the bar too, and only what is his is announced', async () => {
    expect(entry().notification).toMatchObject({ number: 2 });
    office('CASE::ASSIGNED');
    await bubble('NEW_CASE');
    expect(cases.getCases()).toHaveLength(3);
    expect(entry().notification).toMatchObject({ number: 3 });

    // The event before took the lock for a second. Without the reset this one would end in a
    // silent fetch, and NEW_JOB would not appear.
    service(Time).resetLock('case');
    office('CASE::JOB::ASSIGNED');
    await bubble('NEW_JOB');
    const before = fetches();

    service(Time).resetLock('case');
    const { id } = fence().jobs![0];
    // The user's own id: with it as editor both handlers stop after follow(), so no list is asked
    // for.
    const editor = { id: 101 };
    happen(
      { event: 'CASE::JOB::STATUS::CHANGED', data: { id, case_id: 801, status_id: 1, editor } },
      { event: 'CASE::STATUS::CHANGED', data: { id: 801, status: 'FINISHED', editor } },
    );
    // Needs no wait: follow() writes to the known objects before it gives up control, unless the
    // unsent changes have to be awaited.
    expect(fence()).toMatchObject({ status: 'finished', finishedJobs: 2 });
    expect(fetches()).toBe(before);
  });

  it('is told when the server answers again, if the connection broke off just after the event', async () => {
    // The request still arrives and is counted, but gets no answer, which is what makes the
    // manager wait for the next one.
    const mend = server.fail({ kind: 'disconnect', route: 'cases' });
    const before = fetches();
    office('CASE::ASSIGNED');
    await vi.waitFor(() => expect(fetches()).toBeGreaterThan(before), PATIENCE);
    mend();
    // The hook is run again in each attempt, because the server counts the request before the
    // client has noticed the failure and begun to wait for an answer.
    await vi.waitFor(() => {
      service(HookService).execute('RESPONSE', {});
      expect(entry().advertisement).toBe('NEW_CASE');
    }, PATIENCE);
  });

  it('counts for a job that he has worked on, as soon as the server knows what he did', async () => {
    const [job] = fence().jobs!;
    await cases.changeJob(job, 'start');
    await vi.waitFor(() => expect(server.company.cases[0].jobs[0].status).toBe('STARTED'), PATIENCE);
    // While his own step is still waiting to be sent, follow() would put it back over the news,
    // and the job would stay started.
    await vi.waitFor(() => expect(service(SyncService).countWaiting()).toBe(0), PATIENCE);
    const colleague = { id: 102, firstName: 'Petra', lastName: 'Lind' };
    happen({
      event: 'CASE::JOB::STATUS::CHANGED',
      data: { id: job.id, case_id: 801, status_id: 70, editor: colleague },
    });
    // Status 70 is mapped to paused. As the editor is 102 and not the user, the event is also
    // treated as an assignment, which brings the new owner.
    await vi.waitFor(() => expect(job).toMatchObject({ status: 'paused', owner: { id: 102 } }), PATIENCE);
    // follow() has already made the colleague the owner when isOwn() is asked, so the job is not
    // announced.
    expect(entry().advertisement).toBeUndefined();
  });

  it('reaches him when he looks elsewhere', async () => {
    const notifications = service(NotificationService);
    const show = vi.spyOn(notifications, 'show').mockResolvedValue();
    service(HardwareStatus).view.active = false;
    office('CASE::COMMENT::NEW');
    const { CASES } = notifications.CHANNEL;
    // The alert is raised before the comments are fetched, so the call is there as soon as
    // `office` returns.
    expect(show.mock.calls).toEqual([['NEW_COMMENT', 'Bitte noch ein Foto von außen.', CASES]]);
    await bubble('NEW_COMMENT');
  });

  it('marks a new comment until he has seen it, also an answer', async () => {
    await cases.fetchPart(fence(), 'comments');
    office('CASE::COMMENT::NEW');
    await bubble('NEW_COMMENT');
    const news = service(CaseNews);
    expect(news.of(801)).toMatchObject({ comment: { message: 'Bitte noch ein Foto von außen.' } });
    // The bubble comes before the fetched comments do, hence a wait of its own.
    await vi.waitFor(() => expect(fence().comments).toHaveLength(2), PATIENCE);

    const [first, second] = fence().comments!;
    // Having seen another comment does not take the mark away; the new one must be among those
    // seen, or among their replies as below.
    news.forget(801, [first]);
    expect(news.of(801)).toBeDefined();
    first.replies = [second];
    news.forget(801, [first]);
    expect(news.of(801)).toBeUndefined();
  });

  it('is made good when it comes too fast, and a damaged event harms no other', async () => {
    // Taking null apart throws inside handle(). That rejects the promise of this one event, which
    // is logged, and the loop goes on to the next.
    happen(
      { event: 'CASE::COMMENT::NEW', data: null },
      { event: 'CASE::STATUS::CHANGED', data: { id: 801, status: 'PAUSED' } },
    );
    expect(fence().status).toBe('paused');
    await vi.waitFor(() => expect(fence().status).toBe('started'), PATIENCE); // nobody's event: the list is fetched
    await bubble('NEW_CASE');
    entry().advertisement = undefined;
    // Within a second of the batch above, so neither is handled by itself: one later fetch brings
    // both, from two cases to four, and announces nothing.
    office('CASE::ASSIGNED');
    office('CASE::ASSIGNED');
    await vi.waitFor(() => expect(cases.getCases()).toHaveLength(4), PATIENCE);
    expect(entry().advertisement).toBeUndefined();
  });
});
