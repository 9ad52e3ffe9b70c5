import { Injectable, inject } from '@angular/core';
import { CameraRequest, CameraService } from 'core/utils/camera/CameraService';
import { InterruptedPicture } from 'core/utils/camera/InterruptedPicture';
import { limitSize } from 'core/utils/camera/limitSize';
import { PictureSessionStorage } from 'core/utils/camera/PictureSessionStorage';
import { PreviewImageModal, PreviewOptions } from 'core/utils/camera/PreviewImageModal';
import { Log } from 'core/utils/log/Log';
import { ModalService } from 'core/utils/modal/ModalService';
import { StatusBarPlugin } from 'core/utils/phone/StatusBarPlugin';
import { Platform } from 'core/utils/platform/Platform';
import { service } from 'core/utils/service';
import { Time } from 'core/utils/time/Time';
import { CAMERA_SETTINGS } from 'core/utils/tokens/CAMERA_SETTINGS';
import { VersionService } from 'core/utils/update/VersionService';

/** What the user decided: `accepted` with apply controls, `deleted` (the position) with delete controls. */
export interface PreviewOutcome {
  accepted?: boolean;
  deleted?: number;
}

/** A picture that was taken or chosen while Android ended the app, and what it is for. */
interface LatePicture<T> {
  path: string;
  owner: T;
}

/** A desktop browser has no camera. */
const TEST_PICTURE = 'assets/mock/testimage.jpg';
/** Packages from this one on have a status bar that stays where it is. */
const WITH_STEADY_STATUS_BAR = '8.1.0';
/** A camera that takes longer to open is asked for again. The tag may still be stored while it is open. */
const LONGEST_STORING_MS = 1000;

/** Takes, chooses and shows pictures. */
@Injectable({ providedIn: 'root' })
export class PictureService {
  private readonly camera = inject(CameraService);
  private readonly interrupted = inject(InterruptedPicture);
  private readonly log = inject(Log);
  private readonly modals = inject(ModalService);
  private readonly platform = inject(Platform);
  private readonly statusBar = inject(StatusBarPlugin);
  private readonly tag = inject(PictureSessionStorage);
  private readonly time = inject(Time);
  private readonly versions = inject(VersionService);

  /** By its tag the picture is recognised when Android ends the app meanwhile, see `getCachedImage`. */
  take(tag?: unknown): Promise<string> {
    return this.open((request) => this.camera.take(request), tag);
  }

  select(tag?: unknown): Promise<string> {
    return this.open((request) => this.camera.select(request), tag);
  }

  /** Shows pictures full screen, and tells what the user decided about them. */
  async preview(paths: string | string[], options: PreviewOptions = {}): Promise<PreviewOutcome | undefined> {
    const decision = await this.modals.ask<object, true | number>({
      component: PreviewImageModal,
      name: 'PreviewImageModal',
      scopeParams: { paths: [paths].flat(), options },
      backdropClickToClose: false,
    });
    if (options.showApplyControls) return { accepted: decision === true };
    return typeof decision === 'number' ? { deleted: decision } : undefined;
  }

  /**
   * For whoever has pictures taken, when the app comes back to its user's work: one that he still has to get. It stays
   * until somebody finds the owner of its tag.
   */
  async getCachedImage<T>(findOwner: (tag: unknown) => T | undefined): Promise<LatePicture<T> | undefined> {
    const tag = this.tag.get();
    if (tag === undefined) return undefined;
    const path = await this.interrupted.find();
    if (this.tag.get() !== tag) return undefined; // somebody has it, or the next picture is being taken
    const owner = path ? findOwner(tag) : undefined;
    if (path && !owner) return undefined;
    this.interrupted.forget();
    this.forgetTag();
    return path && owner ? { path, owner } : undefined;
  }

  private async open(getPicture: (request: CameraRequest) => Promise<string>, tag: unknown): Promise<string> {
    const request = limitSize(service(CAMERA_SETTINGS).load());
    if (this.platform.isBrowser) return TEST_PICTURE;
    // The camera of iOS 13 and later leaves the page lying over the status bar.
    const isUnsteady = this.platform.isIOS && !this.versions.isBaseVersionAtLeast(WITH_STEADY_STATUS_BAR);
    if (isUnsteady) this.statusBar.hide();
    try {
      if (tag !== undefined) await Promise.race([this.tag.set(tag), this.time.delay(LONGEST_STORING_MS)]);
      return await getPicture(request);
    } finally {
      if (isUnsteady) this.statusBar.show();
      this.forgetTag();
    }
  }

  /** A picture that was taken is not lost because its tag cannot be removed. */
  private forgetTag(): void {
    this.tag.unset().catch((error) => void this.log.warn('The tag of the picture stays', error));
  }
}
