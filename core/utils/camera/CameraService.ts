/*
 * Asks the camera plugin for a picture and gives back its file address. `take` and `select` differ
 * in the source alone and share `getPicture`, which builds the options and sorts a cancelled
 * request from a real failure.
 */
import { Injectable, inject } from '@angular/core';
import { UserCanceledException } from 'core/utils/errors/$error';
import { Log } from 'core/utils/log/Log';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { NO_LIMIT, PluginManager } from 'core/utils/plugin/PluginManager';
import { CameraSettings } from 'core/utils/tokens/CAMERA_SETTINGS';

export interface CameraRequest extends CameraSettings {
  maxWidth?: number;
  maxHeight?: number;
}

interface Camera {
  getPicture(success: Success<string>, failure: Failure, options: object): void;
}

const SOURCE = { LIBRARY: 0, CAMERA: 1 };
const AS_FILE = 1;
const JPEG = 0;
/** The phone has no other sign for it. */
const CANCELED = ['Camera canceled.', 'No Image Selected', 'has no access to assets'];

/** The phone's camera and its photo library. Both give the address of a picture file. */
@Injectable({ providedIn: 'root' })
export class CameraService extends PluginManager<Camera> {
  private readonly log = inject(Log);

  constructor() {
    // The user may take any time over a picture, so the wait for `getPicture` has no limit.
    super({ PLUGIN_PATH: 'navigator.camera', limitsMs: { getPicture: NO_LIMIT } });
  }

  take(request: CameraRequest): Promise<string> {
    return this.getPicture(SOURCE.CAMERA, request);
  }

  select(request: CameraRequest): Promise<string> {
    return this.getPicture(SOURCE.LIBRARY, request);
  }

  private async getPicture(sourceType: number, request: CameraRequest): Promise<string> {
    // Without `bCompress` the quality is 100 and no target size is sent, whatever `nQuality`,
    // `maxWidth` and `maxHeight` say.
    const options = {
      quality: request.bCompress ? request.nQuality : 100,
      destinationType: AS_FILE,
      sourceType,
      allowEdit: request.bAllowEdit,
      encodingType: JPEG,
      correctOrientation: request.bCorrectRotation,
      saveToPhotoAlbum: request.bSaveToStorage,
      ...(request.bCompress && { targetWidth: request.maxWidth, targetHeight: request.maxHeight }),
    };
    try {
      // The plugin wants its callbacks before the options. Awaited here so that a rejection
      // reaches the catch below.
      const picture: string = await this.askBy('getPicture', (member, ok, err) => member(ok, err, options));
      return picture;
    } catch (failure) {
      // The whole text must match. Any other failure, an error object included, is logged and
      // thrown on unchanged.
      if (CANCELED.includes(failure as string)) throw new UserCanceledException();
      this.log.error('CameraPlugin failed', failure);
      throw failure;
    }
  }
}
