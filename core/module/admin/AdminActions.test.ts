/*
 * Runs AdminActions.change with a request that fails and collects the texts of popups and toasts
 * in one list. A case fails when the supervisor is told twice, not at all or in other words than
 * expected, and also when change does not resolve with false.
 */
import { TestBed } from '@angular/core/testing';
import { AdminActions } from 'core/module/admin/AdminActions';
import { HTTPReject } from 'core/utils/http/HTTPReject';
import { PopupService } from 'core/utils/popup/PopupService';
import { ToastService } from 'core/utils/toast/ToastService';

describe('What the server does not do for a supervisor', () => {
  it.each([
    { why: 'somebody has the tag', reject: { stack: 'DUPLICATE' }, told: ['TAG_ALREADY_IN_USE'] },
    { why: 'he may not', reject: { stack: 'NOT_ALLOWED' }, told: ['UNEXPECTED_ERROR'] },
    { why: 'it has a fault', reject: { stack: 'INTERNAL_ERROR', internalError: true }, told: ['WARNING'] },
    { why: 'it was not reached', reject: { status: -1 }, told: ['NO_CONNECTION'] },
  ])('is told him once: $why', async ({ reject, told }) => {
    const texts: unknown[] = [];
    // The popup writes to the same list as the toast, so a message given through both would show
    // up as two entries.
    const create = ({ titleI18n }: { titleI18n: string }) => Promise.resolve(void texts.push(titleI18n));
    const showShortToast = (text: string) => texts.push(text);
    TestBed.configureTestingModule({
      providers: [
        { provide: PopupService, useValue: { create } },
        { provide: ToastService, useValue: { showShortToast } },
      ],
    });
    const isDone = await TestBed.inject(AdminActions).change(() => Promise.reject(new HTTPReject(reject)));
    // With DUPLICATE the error passes from send to tellFailure, which opens the popup and shows no
    // toast; send then resolves with undefined, and change makes false of it.
    expect([isDone, texts]).toEqual([false, told]);
  });
});
