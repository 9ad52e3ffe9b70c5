import { AbsenceDAO } from 'core/module/absences/AbsenceDAO';
import { CaseDAO } from 'core/module/cases/CaseDAO';
import type { PartOwner, PartsDAO } from 'core/module/parts/PartsDAO';
import { Image } from 'core/utils/camera/Image';
import { PictureService } from 'core/utils/camera/PictureService';
import { HookService } from 'core/utils/HookService';
import { service } from 'core/utils/service';

/**
 * Start-up step: when Android has ended the app behind the camera, the photo goes to the record for which it was taken,
 * whichever screen the app comes back to. Before the login is complete there is no queue.
 */
export function startLatePhotos(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => {
    void deliverTo(service(CaseDAO));
    void deliverTo(service(AbsenceDAO));
  });
}

async function deliverTo<T extends PartOwner, Part extends string>(dao: PartsDAO<T, Part>): Promise<void> {
  const photo = await service(PictureService).getCachedImage((tag) => dao.findAt(tag));
  if (photo) await dao.uploadImage(photo.owner, new Image({ path: photo.path }));
}
