/*
 * Hands a file to the phone's viewer plugin and reports whether that worked. `open` counts the
 * attempt, lets `hand` turn the plugin's callbacks into a promise, and on failure tells the user,
 * writes the log and passes the error on to its caller.
 */
import { Injectable, NgZone, inject } from '@angular/core';
import * as _ from 'core/utils/_';
import { NotFound } from 'core/utils/errors/$error';
import { mimeType } from 'core/utils/files/mimeType';
import { Log } from 'core/utils/log/Log';
import { Failure, Success } from 'core/utils/plugin/callbacks';
import { ToastService } from 'core/utils/toast/ToastService';
import { UsageRecorder } from 'core/utils/usage/UsageRecorder';

interface FileOpener {
  open(path: string, mimeType: string, callbacks: { success: Success; error: Failure }): void;
}

/** Shows a file in whatever app of the phone can show it. */
@Injectable({ providedIn: 'root' })
export class FileOpenerPlugin {
  private readonly log = inject(Log);
  private readonly toasts = inject(ToastService);
  private readonly usage = inject(UsageRecorder);
  private readonly zone = inject(NgZone);

  async open(path: string): Promise<void> {
    this.usage.add(this.usage.FEATURE.FILES);
    try {
      await this.hand(path);
    } catch (error) {
      this.toasts.showLongToast('FILE_TYPE_IS_NOT_SUPPORTED', { i18nParam: { fileEnding: _.getFileEnding(path) } });
      this.log.warn('FileOpenerPlugin', error);
      throw error;
    }
  }

  private hand(path: string): Promise<void> {
    // Outside of a phone any link of this chain may be missing, which gives undefined, not an
    // exception.
    const opener = (window.cordova as { plugins?: { fileOpener2?: FileOpener } } | undefined)?.plugins?.fileOpener2;
    if (!opener) return Promise.reject(new NotFound());
    return new Promise((resolve, reject) =>
      opener.open(path, mimeType(path), {
        success: () => this.zone.run(() => resolve()),
        error: (error) => this.zone.run(() => reject(error)),
      }),
    );
  }
}
