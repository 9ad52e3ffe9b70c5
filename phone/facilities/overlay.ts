/*
 * Lets an Android app ask whether it may draw over others, and request it; on other platforms
 * nothing is placed. `openOverlaySetting` reads the permission only after the request has ended,
 * so it answers with the outcome.
 */
import { answer, type Callback } from 'phone/bridge/calls';
import { place } from 'phone/bridge/place';
import { isAndroid } from 'phone/bridge/platform';
import { permissions } from 'phone/permissions/phonePermissions';

/** The permission to draw over other apps. */
export function overlay(): void {
  if (!isAndroid) return;
  place('plugins.overlay', {
    canOverlayScreen: (ok: Callback<boolean>, err: Callback) =>
      answer('plugins.overlay.canOverlayScreen', ok, err, () => permissions.isGranted('overlay')),
    openOverlaySetting: (ok: Callback<boolean>, err: Callback) =>
      answer('plugins.overlay.openOverlaySetting', ok, err, async () => {
        await permissions.request('overlay');
        return permissions.isGranted('overlay');
      }),
  });
}
