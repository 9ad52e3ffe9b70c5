import { Injectable, inject } from '@angular/core';
import { HookService } from 'core/utils/HookService';
import type { HTTPReject } from 'core/utils/http/HTTPReject';
import type { HTTPRequest } from 'core/utils/http/HTTPRequest';
import type { HTTPResponse } from 'core/utils/http/HTTPResponse';
import { Compressor } from 'core/utils/log/Compressor';
import { FeedbackService } from 'core/utils/log/FeedbackService';
import { service } from 'core/utils/service';

/** Reports queued requests that the server could not take, and reports again when they got through after all. */
@Injectable({ providedIn: 'root' })
export class FailedRequestLogger {
  private readonly compressor = inject(Compressor);
  private readonly feedback = inject(FeedbackService);

  constructor() {
    const hooks = inject(HookService);
    hooks.register(hooks.HOOK.OFFLINE_REQUEST_REJECTED, (request: HTTPRequest, reject: HTTPReject) =>
      this.reportFailure(request, reject),
    );
    hooks.register(hooks.HOOK.OFFLINE_REQUEST_SYNCED, (_reply: HTTPResponse, request?: HTTPRequest) =>
      this.reportRecovery(request),
    );
  }

  /** Only the first failure; the count is raised afterwards. */
  private reportFailure({ options, url, method, data }: HTTPRequest, reject: HTTPReject): void {
    if (options?.failCount || options?.isFeedback) return;
    this.feedback.sendFailedRequest({
      url,
      reqId: options?.$reqId,
      method,
      error: this.compressor.compress(reject.data),
      data: this.compressor.compress(data),
    });
  }

  private reportRecovery(request?: HTTPRequest): void {
    const { options, url, method, data } = request ?? {};
    if (!options?.failCount || options.isFeedback) return;
    this.feedback.sendSuccessfulRequest({
      url,
      reqId: options.$reqId,
      method,
      failCount: options.failCount,
      data: { timeOffset: data?.timeOffset },
    });
  }
}

/** Start-up step: from the first login on. */
export function startFailedRequestLogger(): void {
  const hooks = service(HookService);
  hooks.register(hooks.HOOK.LOGIN_COMPLETE, () => service(FailedRequestLogger));
}
