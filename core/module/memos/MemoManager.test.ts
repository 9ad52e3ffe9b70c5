/*
 * Checks how news from the office reaches the guard: which alert is raised, what the bar shows and
 * which requests are made. A login starts the memo services and executes the login hook, which
 * loads the list. Later news is raised on the development server and handed on as an API event,
 * which makes the manager load again. Modals are replaced by a spy, and the inner group also
 * replaces the alerts, so that their order can be read from a shared list.
 */
import { TestBed } from '@angular/core/testing';
import type { MockInstance } from 'vitest';
import { endWork, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { HeaderService } from 'core/module/header/HeaderService';
import { MemoAlert } from 'core/module/memos/MemoAlert';
import { MemoDAO } from 'core/module/memos/MemoDAO';
import { startMemos } from 'core/module/memos/MemoManager';
import { MemoDirective } from 'core/module/memos/ui/memo/MemoDirective';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { HookService } from 'core/utils/HookService';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import { ModalService } from 'core/utils/modal/ModalService';
import { NotificationService } from 'core/utils/notifications/NotificationService';
import { service } from 'core/utils/service';
import { HardwareStatus } from 'core/utils/status/HardwareStatus';
import type { DevServer } from 'server/DevServer';

describe('What the office writes', () => {
  let server: DevServer;
  let open: MockInstance<ModalService['create']>;
  // Shared by the tests, and therefore emptied before each one.
  const told: string[] = [];

  // The server's data changes first, then the app hears of it. The null stands for an event that
  // could not be used and has to be skipped.
  const office = (event: string) => service(HookService).execute('API_EVENT', [null, server.raiseEvent(event)]);
  const entry = () => service(HeaderService).entries[0];
  // The hooks must be registered before the login is announced, or nothing would load. Tests
  // change the server's memos before they call this.
  const logIn = async () => {
    startMemos();
    service(HookService).execute('LOGIN_COMPLETE');
    await vi.waitFor(() => expect(service(MemoDAO).getMemos()).toBeDefined(), PATIENCE);
  };

  beforeEach(async () => {
    registerIcons();
    server = await startWork();
    open = vi.spyOn(service(ModalService), 'create').mockResolvedValue(undefined);
    told.length = 0;
  });

  afterEach(() => endWork(server));

  describe('is told once, the first of many', () => {
    beforeEach(() => {
      const alert = service(MemoAlert);
      // Both alerts write into one list, which shows their order as well as their number.
      vi.spyOn(alert, 'showMemo').mockImplementation(({ id }) => void told.push(`memo ${id}`));
      vi.spyOn(alert, 'showComments').mockImplementation(({ id }) => void told.push(`comments on ${id}`));
    });

    it('whoever is led to a memo finds its comments himself', async () => {
      await logIn();
      expect(told).toEqual(['memo 701']);
      // Neither a further announcement nor a reload may repeat what was told.
      service(HookService).execute('MEMOS_UPDATED');
      await service(MemoDAO).list({ reload: true });
      expect(told).toEqual(['memo 701']);
    });

    it('comments stand first when their memo does, and are told again after the next one', async () => {
      const [gate] = server.company.memos;
      // Opened and confirmed by user 101, the first memo is no news itself; its new comment still
      // is.
      Object.assign(gate, { opened: { 101: gate.publishDate }, confirmed: { 101: gate.publishDate } });
      server.raiseEvent('MEMO::COMMENT::NEW');
      await logIn();
      // The comments belong to the memo at index 0 and the news to that at index 1, so both are
      // told, in this order.
      expect(told).toEqual(['comments on 701', 'memo 702']);
      office('MEMO::COMMENT::NEW');
      // The event takes 701 off the list of told comments, so the reload tells of it again.
      await vi.waitFor(() => expect(told.slice(2)).toEqual(['comments on 701']), PATIENCE);
      office('MEMO::NEW');
      await vi.waitFor(() => expect(told).toHaveLength(4), PATIENCE);
    });

    it('when the server answers again, if the connection broke off just after the event', async () => {
      await logIn();
      const mend = server.fail({ kind: 'disconnect', route: 'memo' });
      // Mending before the request has failed would test nothing, so the test waits for one more
      // request than now.
      const seen = server.requests.length;
      office('MEMO::NEW');
      await vi.waitFor(() => expect(server.requests.length).toBeGreaterThan(seen), PATIENCE);
      mend();
      await vi.waitFor(() => {
        // Repeated on each try, because the manager begins to wait for an answer only after it has
        // dealt with the failure.
        service(HookService).execute('RESPONSE', {});
        expect(told).toHaveLength(2);
      }, PATIENCE);
    });
  });

  it('moves no time alarm, also when that is what lights the phone', async () => {
    const byHand: unknown[] = [];
    // Collects the address of each request that is not marked as automated, which would count as a
    // sign of the guard at work.
    const isOfUser = ({ options, url }: HTTPRequest) => options?.isAutomated || byHand.push(url);
    service(HookService).register('REQUEST', isOfUser);
    await logIn();
    service(HardwareStatus).view.active = false;
    office('MEMO::NEW');
    await vi.waitFor(() => expect(service(MemoDAO).getMemos()!.amount).toBe(7), PATIENCE);

    // The memo is on the screen while the app is out of sight. Resuming then marks it as opened
    // and loads its comments, and both must count as automated.
    const memo = TestBed.createComponent(MemoDirective);
    memo.componentRef.setInput('entry', service(MemoDAO).getMemos()!.memos[0]);
    memo.detectChanges();
    service(HardwareStatus).view.active = true;
    service(HookService).execute('APP_RESUMED');
    await vi.waitFor(() => expect(server.company.memos[0].opened).toHaveProperty('101'), PATIENCE);
    await vi.waitFor(() => expect(memo.componentInstance.entry.comments).toEqual([]), PATIENCE);
    expect(byHand).toEqual([]);
  });

  it('is counted in the bar, and opens by itself for whoever does not look at the app', async () => {
    const show = vi.spyOn(service(NotificationService), 'show').mockResolvedValue();
    await logIn();
    expect(entry()).toMatchObject({ notification: { number: 2 }, advertisement: 'NEW_MEMO', priority: 40 });
    // While the app is in view, the bar is enough.
    expect(show).not.toHaveBeenCalled();

    // Out of view, the same kind of news brings a notification and opens the memo.
    service(HardwareStatus).view.active = false;
    office('MEMO::NEW');
    await vi.waitFor(() => expect(open).toHaveBeenCalled(), PATIENCE);
    expect(show.mock.calls[0].slice(0, 2)).toEqual(['NEW_MEMO', 'from: Vogel, K.']);
    expect(open.mock.calls[0][0].scopeParams).toMatchObject({ title: 'Nachricht aus der Zentrale' });
    // The new memo raises the count from 2 to 3, and the advertisement ends.
    expect(entry()).toMatchObject({ notification: { number: 3 }, advertisement: undefined });

    // Marks the models directly, which announces nothing, so the hook is executed by hand
    // afterwards.
    for (const memo of service(MemoDAO).getMemos()!.memos) {
      memo.markAsOpened();
      memo.markAsConfirmed();
    }
    service(HookService).execute('MEMOS_UPDATED');
    // With nothing relevant left the number goes, and the priority falls from 40 to 20.
    expect(entry()).toMatchObject({ notification: undefined, priority: 20 });
  });
});
