/*
 * Posts feedback written by a user and automatic reports to the 'feedbacks' route. Both public
 * methods build a body and options and pass them to send(), which decides between a queued
 * request, a direct one and a mere log entry. The `automatic` field in the body tells the two
 * kinds apart.
 */
import { Injectable, inject } from '@angular/core';
import { Config } from 'core/utils/config/Config';
import { Http } from 'core/utils/http/Http';
import type { QueuedOptions, RequestOptions } from 'core/utils/http/HTTPReqOptions';
import { RequestBody } from 'core/utils/http/RequestBody';
import { UrlBuilder } from 'core/utils/http/UrlBuilder';
import { Log } from 'core/utils/log/Log';
import { StateService } from 'core/utils/navigation/StateService';
import { Platform } from 'core/utils/platform/Platform';
import { Priority } from 'core/utils/Priority';
import type { Feedback } from 'core/utils/tokens/FEEDBACK_REQUESTS';

/**
 * The description is carried along for each message, but send() takes it out again and gives it
 * only to a queued request.
 */
type FeedbackOptions = RequestOptions & Pick<QueuedOptions, 'description'>;

@Injectable({ providedIn: 'root' })
export class FeedbackBroker {
  private readonly config = inject(Config);
  private readonly http = inject(Http);
  private readonly log = inject(Log);
  private readonly platform = inject(Platform);
  private readonly states = inject(StateService);
  private readonly urls = inject(UrlBuilder);

  /**
   * The archive is optional: without a path, neither `file` in the body nor the file options are
   * set, since spreading undefined adds no keys. With one, the body holds the path and the options
   * describe the zip file. A feedback that was requested counts as automated.
   */
  sendFeedback({ message, report, archivePath, isRequested }: Feedback, uuid: string | undefined): Promise<unknown> {
    const description = { type: 'SYNC_SEND_FEEDBACK', details: message };
    const archive = {
      fileName: 'logcat.zip',
      mimeType: 'application/zip',
      fileKey: 'log',
      priority: Priority.VERY_LOW,
    };
    return this.send(
      { message: report, device: { uuid }, automatic: false, ...(archivePath && { file: archivePath }) },
      { description, isAutomated: isRequested, ...(archivePath && archive) },
    );
  }

  sendStack(message: string, uuid: string | undefined): Promise<unknown> {
    return this.send({ message, device: { uuid }, automatic: true }, { description: null, isAutomated: true });
  }

  private async send(body: RequestBody, { description, ...options }: FeedbackOptions): Promise<unknown> {
    const url = this.urls.get('feedbacks');
    // The queue belongs to a login.
    const offline = this.platform.isAndroid && this.states.isLoggedIn();
    const allOptions: RequestOptions = { ...options, isFeedback: true };
    // With teams disabled the request is only logged. The promise still resolves, so a caller
    // cannot tell this from a sent message.
    if (!this.config.stage.dev.teams.enabled) {
      this.log.info('Teams', { url, body, options: { ...allOptions, offline } });
      return undefined;
    }
    // Only on Android with a user logged in is the request queued. On other platforms, or at the
    // login screen, it is posted with offline set to false.
    return offline
      ? this.http.post(url, body, { ...allOptions, offline, matter: null, description })
      : this.http.post(url, body, { ...allOptions, offline });
  }
}
