import { Component } from '@angular/core';
import { ComponentFixture, TestBed } from '@angular/core/testing';
import { DebugStorage } from 'core/module/debug/DebugStorage';
import { createDebugObject, debugObject } from 'core/module/debug/debugObject';
import { DebugModal } from 'core/module/debug/dialog/DebugModal';
import { HeaderService } from 'core/module/header/HeaderService';
import { registerIcons } from 'core/utils/bootstrap/icons';
import { Config } from 'core/utils/config/Config';
import { HookService } from 'core/utils/HookService';
import { ModalHost } from 'core/utils/modal/ModalHost';
import { ModalService } from 'core/utils/modal/ModalService';
import { ReloadService } from 'core/utils/ReloadService';
import { service } from 'core/utils/service';
import { DBStorageCleaner } from 'core/utils/storage/database/adapter/DBStorageCleaner';
import { testStorage } from 'core/utils/storage/testing/storage';
import { DEVELOPER_SERVICES } from 'core/utils/tokens/DEVELOPER_SERVICES';
import { ToastService } from 'core/utils/toast/ToastService';

@Component({ selector: 'test-layout', imports: [ModalHost], template: '<modal-host />' })
class TestLayout {}

const MUST_RELOAD = 'App muss neugeladen werden';

describe("The developer's dialog", () => {
  const reload = vi.fn();
  const showLongToast = vi.fn();
  let page: ComponentFixture<TestLayout>;
  let element: HTMLElement;

  beforeAll(registerIcons);
  beforeEach(() => {
    vi.clearAllMocks();
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [
        ...testStorage(),
        { provide: DEVELOPER_SERVICES, useValue: {} },
        { provide: ReloadService, useValue: { reload } },
        { provide: ToastService, useValue: { showLongToast } },
      ],
    });
    page = TestBed.createComponent(TestLayout);
    element = page.nativeElement as HTMLElement;
    Object.assign(service(Config).stage, { debug: true, api: 'https://test.example.org/' });
    service(DebugModal).init();
  });

  async function open(): Promise<void> {
    await service(HeaderService).entries[0].open!();
    await page.whenStable();
    page.detectChanges();
  }

  const field = (name: string) => element.querySelector<HTMLInputElement>(`[name=${name}]`)!;
  const rows = () => [...element.querySelectorAll<HTMLElement>('.row')];
  const row = (text: string) => rows().find(({ textContent }) => textContent.includes(text));

  function type(name: string, text: string): void {
    field(name).value = text;
    field(name).dispatchEvent(new Event('input'));
  }

  async function save(): Promise<void> {
    element.querySelector('form')!.dispatchEvent(new Event('submit'));
    await vi.waitFor(() => expect(reload).toHaveBeenCalledExactlyOnceWith(MUST_RELOAD));
    reload.mockClear();
  }

  it('stays closed without developer mode', async () => {
    service(Config).stage.debug = false;
    await open();
    expect(service(ModalService).isOpen()).toBe(false);
  });

  it('stores address and user for the next start, and changes nothing before', async () => {
    await open();
    expect(field('api').value).toBe('https://test.example.org/');
    type('api', ' https://other.example.org/api ');
    type('name', 'guard');
    type('pass', 'secret');
    await save();
    const { stage } = service(Config);
    expect([stage.api, stage.dev.mock.user.name]).toEqual(['https://test.example.org/', undefined]);
    expect(service(DebugStorage).getConfig()).toEqual({
      debug: true,
      api: 'https://other.example.org/api/',
      dev: { mock: { user: { name: 'guard' } } },
    });

    await open();
    expect(field('pass').value).toBe('secret');
    type('api', '');
    type('pass', '');
    await save();
    expect(service(DebugStorage).getConfig()).not.toHaveProperty('api');
    await open();
    expect([field('name').value, field('pass').value]).toEqual(['guard', '']);
  });

  it('scans remembered tags, and two that nobody knows', async () => {
    const scanned: unknown[] = [];
    service(HookService).register('NFC_SCAN', (id) => scanned.push(id));
    const gate = { $s: { h: 'abcde', n: 64 }, id: 7, name: 'Gate', classifier: 'AA' };
    service(DebugStorage).setTags([{ ...gate, id: 8, name: 'Zoo' }, gate]);
    await open();
    const tags = rows().slice(0, 4);
    await open();
    expect(tags.map(({ textContent }) => textContent.split(' - ')[0].trim())).toEqual([
      'Gate',
      'Zoo',
      'Zufall 1',
      'Zufall 2',
    ]);
    expect(service(DebugStorage).getTags()).toHaveLength(4);

    row('Gate - AA')!.click();
    expect(scanned).toEqual(['AA']);
    expect(service(ModalService).isOpen()).toBe(false);
  });

  it('raises the alarm when there is one, and stays open', async () => {
    createDebugObject();
    await open();
    expect(row('Alarm')).toBeUndefined();
    const sosButton = vi.fn();
    debugObject()!.sosButton = sosButton;
    await open();
    row('Alarm auslösen')!.click();
    expect(sosButton).toHaveBeenCalledOnce();
    expect(service(ModalService).isOpen()).toBe(true);
  });

  it('empties the storage, and tells when that failed', async () => {
    const clean = vi.spyOn(service(DBStorageCleaner), 'clean').mockRejectedValueOnce(new Error('locked'));
    await open();
    row('Datenbank')!.click();
    await vi.waitFor(() => expect(showLongToast).toHaveBeenCalledOnce());
    expect(service(ModalService).isOpen()).toBe(true);
    expect(reload).not.toHaveBeenCalled();

    row('Datenbank')!.click();
    await vi.waitFor(() => expect(reload).toHaveBeenCalledExactlyOnceWith(MUST_RELOAD));
    expect(clean).toHaveBeenCalledTimes(2);
    expect(service(ModalService).isOpen()).toBe(false);

    await open();
    row('Localstorage')!.click();
    await vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(2));
    expect(localStorage).toHaveLength(0);
    expect(service(ModalService).isOpen()).toBe(false);
  });
});
