import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { endWork, PATIENCE, startWork } from 'core/module/testing/guardAtWork';
import { MemosDirective } from 'core/module/memos/ui/memos/MemosDirective';
import { Pagination } from 'core/module/pagination/Pagination';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';
import type { DevServer } from 'server/DevServer';

describe('The list of memos', () => {
  let server: DevServer;
  let list: ComponentFixture<MemosDirective>;
  const pages = new Pagination();

  const shows = (...titles: string[]) =>
    vi.waitFor(() => {
      list.detectChanges();
      const rows = [...(list.nativeElement as HTMLElement).querySelectorAll('tap-row button')];
      expect(rows.map((row) => row.textContent.trim().split(' ')[0])).toEqual(titles);
    }, PATIENCE);
  const NEWEST = ['Neuer', 'Glätte', 'Besucher', 'Alarmanlage:', 'Rampe'];

  beforeEach(async () => {
    registerIcons();
    server = await startWork();
    list = TestBed.createComponent(MemosDirective);
    list.componentRef.setInput('pages', pages);
  });

  afterEach(() => endWork(server));

  it('turns its pages, and stays where it is when one cannot be loaded', async () => {
    const toast = vi.spyOn(service(ToastService), 'showShortToast');
    await shows(...NEWEST);
    const recover = server.fail({ kind: 'refusal', code: 'NOT_ALLOWED', route: 'memos' });
    pages.onNextPage();
    await shows();
    await shows(...NEWEST);
    expect(pages).toMatchObject({ currentPage: 1, totalPages: 2 });
    expect(toast).toHaveBeenCalledWith('NO_CONNECTION');

    recover();
    pages.onNextPage();
    await shows('Sommerfest');
    service(HookService).execute('MEMOS_UPDATED');
    await shows('Sommerfest');

    server.raiseEvent('MEMO::NEW');
    await list.componentInstance.fetch(true);
    await shows('Nachricht', ...NEWEST.slice(0, 4));
    expect(pages.currentPage).toBe(1);
  });
});
