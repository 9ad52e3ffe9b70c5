import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { AdminAddCheckpointController } from 'core/module/admin/tags/AdminAddCheckpointController';
import { AdminReadCheckpointController } from 'core/module/admin/tags/AdminReadCheckpointController';
import { CheckPointInfoModal } from 'core/module/admin/tags/CheckPointInfoModal';
import { AccessCard } from 'core/module/scannable/AccessCard';
import { Tag } from 'core/module/scannable/checkpoint/tag/Tag';
import { Key } from 'core/module/scannable/key/Key';
import type { Scannable } from 'core/module/scannable/Scannable';
import { ScannableDAO } from 'core/module/scannable/ScannableDAO';
import { HookService } from 'core/utils/HookService';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { ModalService } from 'core/utils/modal/ModalService';
import { ScreenView, type ScreenEventName } from 'core/utils/navigation/ScreenView';
import { ToastService } from 'core/utils/toast/ToastService';

@Component({ template: '' })
class AnyScreen {}

const [UNKNOWN, LOST] = [new HTTPReject({ stack: 'REQUESTED_NOT_FOUND' }), new HTTPReject({ status: -1 })];

describe('A tag that a supervisor holds to his phone', () => {
  const view = new ScreenView({ name: 'ADMIN_READ_CHECKPOINT', url: '', level: 3, component: AnyScreen });
  const showInfo = vi.fn();
  const openDialog = vi.fn(() => Promise.resolve());
  const toast = vi.fn();
  let answers: Record<string, () => Promise<Scannable | undefined>>;

  beforeEach(() => {
    vi.clearAllMocks();
    TestBed.configureTestingModule({
      providers: [
        { provide: ScreenView, useValue: view },
        { provide: CheckPointInfoModal, useValue: { show: showInfo } },
        { provide: ModalService, useValue: { create: openDialog } },
        { provide: ScannableDAO, useValue: { get: (tagId: string) => answers[tagId]() } },
        { provide: ToastService, useValue: { showShortToast: toast } },
      ],
    });
  });

  const settled = () => new Promise((resolve) => setTimeout(resolve));
  const screenTells = (name: ScreenEventName) => view.events.next({ name, direction: 'forward', view });
  const scan = async (tagId: string) => {
    TestBed.inject(HookService).execute('NFC_SCAN', tagId);
    await settled();
  };
  const show = (screen: typeof AdminReadCheckpointController | typeof AdminAddCheckpointController) => {
    TestBed.runInInjectionContext(() => new screen());
    screenTells('beforeEnter');
  };

  it.each<{ what: string; answer: Scannable | HTTPReject | undefined; isStray: boolean }>([
    { what: 'nobody knows', answer: UNKNOWN, isStray: true },
    { what: 'the server knows only by its id', answer: new Tag({ classifier: 'A' }), isStray: true },
    { what: 'nobody could ask about', answer: LOST, isStray: false },
    { what: 'is an identity card', answer: new AccessCard({ user: { id: 1, lastName: 'Berg' } }), isStray: false },
    { what: 'hangs on a key', answer: new Key({ name: 'Gate' }), isStray: false },
  ])('and $what belongs to nothing: $isStray', async ({ answer, isStray }) => {
    answers = { A: () => (answer instanceof HTTPReject ? Promise.reject(answer) : Promise.resolve(answer)) };
    show(AdminReadCheckpointController);
    await scan('A');
    const shown = answer instanceof HTTPReject ? (expect.objectContaining({ classifier: 'A' }) as unknown) : answer;
    const warning = isStray ? 'TAG_HAS_NO_PARENT_OBJECT_OR_USER' : undefined;
    expect(showInfo).toHaveBeenCalledExactlyOnceWith(shown, warning);
  });

  it('is asked about only while the screen is shown, and never without an id', async () => {
    answers = { A: () => Promise.reject(UNKNOWN) };
    show(AdminAddCheckpointController);
    await scan('  ');
    expect([toast.mock.calls, openDialog.mock.calls.length]).toEqual([[['UNEXPECTED_ERROR']], 0]);
    await scan('A');
    expect(openDialog).toHaveBeenCalledOnce();
    screenTells('beforeLeave');
    await scan('A');
    expect(openDialog).toHaveBeenCalledOnce();
  });

  it('gives way to the next one, whatever the server says of it later', async () => {
    let answer!: (tag: Tag) => void;
    answers = { A: () => new Promise((resolve) => (answer = resolve)), B: () => Promise.reject(UNKNOWN) };
    show(AdminAddCheckpointController);
    await scan('A');
    await scan('B');
    answer(new Tag({ classifier: 'A', name: 'Gate' }));
    await settled();
    expect([showInfo.mock.calls.length, openDialog.mock.calls.length]).toEqual([0, 1]);
  });
});
