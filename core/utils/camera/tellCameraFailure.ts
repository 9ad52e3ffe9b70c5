import { UserCanceledException } from 'core/utils/errors/$error';
import { Log } from 'core/utils/log/Log';
import { service } from 'core/utils/service';
import { ToastService } from 'core/utils/toast/ToastService';

/** Whoever has closed the camera himself need not be told. */
export function tellCameraFailure(failure: unknown): undefined {
  if (failure instanceof UserCanceledException) service(Log).warn('User canceled', failure.message);
  else service(ToastService).showLongToast('CAMERA_ERROR_OCCURRED');
}
