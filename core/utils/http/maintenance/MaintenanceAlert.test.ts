/*
 * Sends failures through the API_ERROR hook before, during and after a login and counts the popups
 * each one opens. The session ends by RESET_APP here, without a logout.
 */
import { startMaintenanceAlert } from 'core/utils/http/maintenance/MaintenanceAlert';
import { HookService } from 'core/utils/HookService';
import { PopupService } from 'core/utils/popup/PopupService';
import { service } from 'core/utils/service';

it('Work on the server is told during a login only, also when the session has expired', () => {
  const hooks = service(HookService);
  startMaintenanceAlert();
  // `splice(0)` also empties the list, so each call counts its own popups only.
  const told = (failure: object) => {
    hooks.execute('API_ERROR', failure);
    const { open } = service(PopupService);
    return open.splice(0).length;
  };
  expect(told({ maintenance: true })).toBe(0);
  hooks.execute('LOGIN_COMPLETE');
  expect([told({ internalError: true }), told({ maintenance: true })]).toEqual([0, 1]);
  hooks.execute('RESET_APP');
  expect(told({ maintenance: true })).toBe(0);
});
